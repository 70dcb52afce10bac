import { useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { PRESET_FIELDS, type PresetField } from '../../shell/kit/data/presetMerge'
import { Button } from '../../shell/kit/ui'
import { ConflictChoices, givenAway, type SideChoices } from '../../shell/kit/ui/ConflictChoices'
import type { PendingMerge } from './usePresetEditor'

const SIDES = [
  ['mine', '保留我的修改'],
  ['theirs', '使用云端修改'],
] as const

interface MergePanelProps {
  readonly merge: PendingMerge
  /** Names the fields that the cloud version is to have its way in. */
  readonly onApply: (cloud: readonly PresetField[]) => void
}

/** Lets the user choose where this device and another one wrote different things. */
export function MergePanel({ merge, onApply }: MergePanelProps) {
  const { t } = useI18n()
  const [choices, setChoices] = useState<SideChoices>(new Map())
  const { conflicts, local, latest } = merge
  return (
    <section className="qc-preset-merge" aria-label={t('合并云端修改')}>
      {conflicts.length === 0 && <p>{t('双方修改了不同字段，将保留两边的修改。')}</p>}
      <ConflictChoices
        contradictions={conflicts.map(name => ({
          name,
          label: PRESET_FIELDS[name].label,
          mine: local[name] ?? '',
          theirs: latest[name] ?? '',
        }))}
        choices={choices}
        onChange={setChoices}
        sides={SIDES}
        empty="空"
      />
      <Button
        disabled={choices.size < conflicts.length}
        onClick={() => onApply(conflicts.filter(field => givenAway(choices).has(field)))}
      >
        {t('合并并继续编辑')}
      </Button>
    </section>
  )
}
