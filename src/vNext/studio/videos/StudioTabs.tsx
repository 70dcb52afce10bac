import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes } from '../../shell/ui'
import '../../shell/ui/segments.css'
import { useOptionKeys } from '../../shell/ui/useOptionKeys'

export type StudioTab = 'create' | 'works' | 'tasks'

interface StudioTabsProps {
  readonly tab: StudioTab
  /** The form stands beside the other parts and needs no tab. */
  readonly isWide: boolean
  readonly hasNewWorks: boolean
  readonly runningCount: number
  readonly onChange: (tab: StudioTab) => void
}

/** The parts of the page, with marks for what happened in them. */
export function StudioTabs({ tab, isWide, hasNewWorks, runningCount, onChange }: StudioTabsProps) {
  const { t } = useI18n()
  const options = [
    ...(isWide ? [] : [{ value: 'create', label: t('创作'), mark: null } as const]),
    {
      value: 'works',
      label: t('成片'),
      mark: hasNewWorks && <i className="qc-spot" role="img" aria-label={t('有新成片')} />,
    },
    {
      value: 'tasks',
      label: t('任务'),
      mark: runningCount > 0 && <span className="qc-count">{runningCount}</span>,
    },
  ] as const
  const { group, onKeyDown, tabIndexOf } = useOptionKeys<StudioTab>(options, tab, onChange)
  return (
    <div
      ref={group}
      className="qc-seg qc-vidtabs"
      role="radiogroup"
      aria-label={t('页面分区')}
      onKeyDown={onKeyDown}
    >
      {options.map(option => (
        // biome-ignore lint/a11y/useSemanticElements: a radio input cannot hold a mark
        <button
          key={option.value}
          type="button"
          role="radio"
          aria-checked={option.value === tab}
          className={classes(option.value === tab && 'is-active')}
          tabIndex={tabIndexOf(option)}
          onClick={() => onChange(option.value)}
        >
          {option.label}
          {option.mark}
        </button>
      ))}
    </div>
  )
}
