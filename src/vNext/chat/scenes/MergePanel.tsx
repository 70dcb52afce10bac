import { useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import type { PresetField } from '../../shell/kit/data/presetMerge'
import { Button, classes } from '../../shell/kit/ui'
import type { MergeSide, PendingMerge } from './usePresetEditor'

/** The texts are text keys. */
const FIELD_LABELS = {
  name: '名字',
  intro: '一句话说明',
  body: '正文',
  defaultModel: '默认模型（选填）',
} as const satisfies Record<PresetField, string>

const SIDES = [
  { side: 'local', label: '保留我的修改' },
  { side: 'cloud', label: '使用云端修改' },
] as const satisfies readonly { side: MergeSide; label: string }[]

type Choices = Readonly<Partial<Record<PresetField, MergeSide>>>

interface MergePanelProps {
  readonly merge: PendingMerge
  readonly onApply: (choices: Choices) => void
}

/** Lets the user choose where this device and another one wrote different things. */
export function MergePanel({ merge, onApply }: MergePanelProps) {
  const { t } = useI18n()
  const [choices, setChoices] = useState<Choices>({})
  const { conflicts, local, latest } = merge
  const values = { local, cloud: latest }
  return (
    <section className="qc-preset-merge" aria-label={t('合并云端修改')}>
      {conflicts.length === 0 && <p>{t('双方修改了不同字段，将保留两边的修改。')}</p>}
      {conflicts.map(field => (
        <fieldset key={field}>
          <legend>{t(FIELD_LABELS[field])}</legend>
          {SIDES.map(({ side, label }) => (
            <label key={side} className={classes('qc-preset-side', choices[field] === side && 'is-selected')}>
              <input
                type="radio"
                name={`qc-merge-${field}`}
                checked={choices[field] === side}
                onChange={() => setChoices({ ...choices, [field]: side })}
              />
              <b>{t(label)}</b>
              <span>{values[side][field] || t('空')}</span>
            </label>
          ))}
        </fieldset>
      ))}
      <Button disabled={!conflicts.every(field => choices[field])} onClick={() => onApply(choices)}>
        {t('合并并继续编辑')}
      </Button>
    </section>
  )
}
