import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { EditorConflict } from '../data/useEditor'
import { Button } from './buttons'
import { ConflictChoices, givenAway, type SideChoices } from './ConflictChoices'
import { DialogPanel } from './modal/DialogPanel'

const SIDES = [
  ['theirs', '现在的'],
  ['mine', '你填的'],
] as const

/** Lets the user choose wherever somebody else has just written something different. */
export function ConflictDialog({ conflict }: { readonly conflict: EditorConflict | null }) {
  return conflict && <Question {...conflict} />
}

function Question({ contradictions, settle, cancel }: EditorConflict) {
  const { t } = useI18n()
  const [choices, setChoices] = useState<SideChoices>(new Map())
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
            onClick={() => settle(givenAway(choices))}
          >
            {t('保存')}
          </Button>
        </>
      }
    >
      <p className="qc-conflict-lead">
        {contradictions.length > 1
          ? t('你打开之后，下面这些被改成了别的。请选择留下哪个；其余修改会一起保存。')
          : t('你打开之后，这里被改成了别的。请选择留下哪个。')}
      </p>
      <ConflictChoices
        contradictions={contradictions}
        choices={choices}
        onChange={setChoices}
        sides={SIDES}
        empty="（空）"
      />
    </DialogPanel>
  )
}
