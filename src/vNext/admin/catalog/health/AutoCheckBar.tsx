/*
 * Shows whether the automatic configuration check is on, how often it runs and when it last ran,
 * and lets an admin change that. The texts come from the settings passed in; nothing is kept here
 * but the state of the running action. The select and the button both go through one action, so
 * they share its busy state and each sends only the field it changes. The answer of the backend
 * goes up through onChanged, and the bar shows the change once the parent passes new settings
 * down.
 */
import type { AutoProbeSettings } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { onlyReading } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import { BusyButton, Chip, Select } from '../../../shell/kit/ui'
import { AUTO_CHECK_INTERVALS, FIRST_WINDOW } from './healthTables'
import { healthRelativeTime } from './healthTexts'

interface AutoCheckBarProps {
  readonly settings: AutoProbeSettings
  /** May change them. */
  readonly isAdmin: boolean
  readonly onChanged: (settings: AutoProbeSettings) => void
}

/** The check that reads the channels' configuration by itself, every so many minutes. */
export function AutoCheckBar({ settings, isAdmin, onChanged }: AutoCheckBarProps) {
  const { t } = useI18n()
  const api = useApi()
  const { enabled, intervalMinutes, lastSweepAt } = settings
  const change = useAction({
    send: async (change: Partial<Pick<AutoProbeSettings, 'enabled' | 'intervalMinutes'>>) => {
      // The backend takes both: one is changed beside the other as it is now.
      const { enabled, intervalMinutes } = (await onlyReading(api.admin.modelHealth(FIRST_WINDOW))).autoProbe
      // The change is spread last so that it wins over what was just read: with 10 minutes and on
      // at the backend, picking 30 sends 30 and on. Taking the other field from the props could
      // undo what someone else has set meanwhile.
      return api.admin.setModelHealthAutoProbe({ enabled, intervalMinutes, ...change })
    },
    onDone: onChanged,
  })
  // Shown only while the check is on, so a missing time means that no sweep has finished yet.
  const lastSweep = lastSweepAt ? `${t('上次检查')} ${healthRelativeTime(lastSweepAt)}` : t('首轮检查进行中…')
  // Also one that was set elsewhere.
  const intervals = [...new Set([...AUTO_CHECK_INTERVALS, intervalMinutes])].sort((a, b) => a - b)

  return (
    <div className="qc-health-bar">
      <Chip tone={enabled ? 'ok' : 'neutral'}>{t(enabled ? '自动配置检查：开' : '自动配置检查：关')}</Chip>
      <p>
        {enabled
          ? `${t('每 {n} 分钟只读检查渠道配置', { n: intervalMinutes })} · ${lastSweep}`
          : t('自动检查只读网关配置，不发生成请求；配置通过不代表供应商鉴权或实际生成成功')}
      </p>
      {isAdmin && enabled && (
        <Select
          small
          aria-label={t('自动检查间隔')}
          value={String(intervalMinutes)}
          options={intervals.map(n => ({ value: String(n), label: t('每 {n} 分钟', { n }) }))}
          disabled={change.busy}
          onChange={minutes => change.run({ intervalMinutes: Number(minutes) })}
        />
      )}
      {isAdmin && (
        <BusyButton
          small
          variant="ghost"
          busy={change.busy}
          onClick={() => change.run({ enabled: !enabled })}
        >
          {t(enabled ? 'asu.turnOff' : '开启自动检查')}
        </BusyButton>
      )}
    </div>
  )
}
