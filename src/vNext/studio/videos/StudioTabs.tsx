import { useI18n } from '../../core/i18n/LanguageProvider'
import { SegmentedControl } from '../../shell/kit/ui'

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
  return (
    <SegmentedControl<StudioTab>
      className="qc-vidtabs"
      label={t('页面分区')}
      options={options}
      value={tab}
      onChange={onChange}
    />
  )
}
