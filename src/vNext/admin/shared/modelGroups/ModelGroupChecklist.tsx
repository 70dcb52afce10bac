/*
 * Draws a checkbox for each group it is given and keeps no selection of its own. Each click hands
 * `onChange` a complete new list of ids, and a box changes once the caller passes that list back
 * as `selected`. One button chooses just the groups listed here; the other passes an empty list,
 * which `GroupBindingDialog` explains as no limit, not as no access.
 */
import type { AdminModelGroup } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Checkbox, Chip } from '../../../shell/kit/ui'
import './modelGroups.css'

interface ModelGroupChecklistProps {
  /** Those that can be chosen, none of them archived. */
  readonly groups: readonly AdminModelGroup[]
  readonly selected: readonly string[]
  readonly onChange: (ids: string[]) => void
}

export function ModelGroupChecklist({ groups, selected, onChange }: ModelGroupChecklistProps) {
  const { t } = useI18n()
  // The rest keep their order and a new id goes to the end: with a and b chosen, a click on a
  // gives b alone, and a second one gives b, a.
  const toggle = (id: string) =>
    onChange(selected.includes(id) ? selected.filter(other => other !== id) : [...selected, id])

  return (
    <div className="qc-groups">
      <div className="qc-groups-all">
        <Button small variant="ghost" onClick={() => onChange(groups.map(({ id }) => id))}>
          {t('全选')}
        </Button>
        <Button small variant="ghost" onClick={() => onChange([])}>
          {t('清空')}
        </Button>
      </div>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset does not scroll in all browsers */}
      <div className="qc-admin-checks qc-groups-list" role="group" aria-label={t('模型分组')}>
        {groups.length === 0 && <p>{t('还没有可绑定的分组，请先到「模型分组」创建')}</p>}
        {groups.map(({ id, name, visible }) => (
          <Checkbox key={id} checked={selected.includes(id)} onChange={() => toggle(id)}>
            <span>
              {t(name)}
              {!visible && <Chip tone="warn">{t('隐藏')}</Chip>}
            </span>
            <code>{id}</code>
          </Checkbox>
        ))}
      </div>
    </div>
  )
}
