import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { EditorConflict } from '../data/useEditor'
import { Button } from './buttons'
import { excerptAround } from './conflictExcerpt'
import { DialogPanel } from './modal/DialogPanel'
import { Picks } from './Picks'
import './conflictDialog.css'

type Side = 'mine' | 'theirs'

/** Lets the user choose wherever somebody else has just written something different. */
export function ConflictDialog({ conflict }: { readonly conflict: EditorConflict | null }) {
  return conflict && <Question {...conflict} />
}

function Question({ contradictions, settle, cancel }: EditorConflict) {
  const { t } = useI18n()
  const [choices, setChoices] = useState<ReadonlyMap<string, Side>>(new Map())
  const chosen = contradictions.filter(({ name }) => choices.get(name) === 'theirs').map(({ name }) => name)
  return (
    <DialogPanel
      open
      onClose={cancel}
      title={t('这里刚被别处改过')}
      footer={
        <>
          <Button variant="ghost" small onClick={cancel}>
            {t('取消')}
          </Button>
          <Button
            variant="primary"
            small
            disabled={choices.size < contradictions.length}
            onClick={() => settle(new Set(chosen))}
          >
            {t('保存')}
          </Button>
        </>
      }
    >
      <p className="qc-conflict-lead">
        {t('你打开之后，下面这些被改成了别的。请选择留下哪个；其余修改会一起保存。')}
      </p>
      {contradictions.map(({ name, label, mine, theirs }) => (
        <section key={name} className="qc-conflict">
          <h3>{t(label)}</h3>
          <Picks<Side>
            label={t(label)}
            value={choices.get(name) ?? null}
            onChange={side => setChoices(now => new Map(now).set(name, side))}
            options={[
              { value: 'theirs', label: t('现在的'), hint: excerptAround(theirs, mine) || t('（空）') },
              { value: 'mine', label: t('你填的'), hint: excerptAround(mine, theirs) || t('（空）') },
            ]}
          />
        </section>
      ))}
    </DialogPanel>
  )
}
