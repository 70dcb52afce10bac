import { useMemo } from 'react'
import type { OpsAlert } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { formatCount, formatDateTime } from '../../../shell/kit/format'
import { routeHref } from '../../../shell/kit/routing/route'
import { Banner, Card, StateBlock } from '../../../shell/kit/ui'
import { RowLots } from '../../../shell/kit/ui/table/RowLots'
import { type HomeAlert, homeAlerts } from './homeAlerts'
import type { AdminHome } from './loadAdminHome'

const ALERT_HEIGHT = 64
const wordsOf = (alert: HomeAlert) => (alert.kind === 'finding' ? alert.text : '')

interface AlertCardProps {
  readonly home: AdminHome
  readonly isReloading: boolean
  readonly onReload: () => void
}

export function AlertCard({ home, isReloading, onReload }: AlertCardProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const resolve = useAction({
    send: (alertId: string) => admin.resolveOpsAlert(alertId),
    targetOf: alertId => alertId,
    onDone: onReload,
    isRepeatable: true,
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: their texts are in the language of `t`
  const alerts = useMemo(() => homeAlerts(home), [home, t])
  const toMonitor = <a href={routeHref('/admin/model-health')}>{t('去模型监控')}</a>

  const lineOf = (alert: HomeAlert) => {
    switch (alert.kind) {
      case 'ops':
        return (
          <OpsAlertLine
            key={alert.alert.id}
            alert={alert.alert}
            isResolving={resolve.busyTarget === alert.alert.id}
            // A resolved alert stays in sight until the page has been read again.
            disabled={resolve.busy || isReloading}
            onResolve={resolve.run}
          />
        )
      case 'unknown':
        return (
          <Banner
            key="unknown"
            tone="warn"
            action={
              <button type="button" className="is-action" disabled={isReloading} onClick={onReload}>
                {t('重试')}
              </button>
            }
          >
            {t('运营警报')} · {t('暂无可靠统计')}
          </Banner>
        )
      case 'finding':
        return (
          <Banner
            key={alert.id}
            tone={alert.tone}
            action={alert.id === 'supply' && home.isAdmin && toMonitor}
          >
            {alert.text}
          </Banner>
        )
    }
  }

  return (
    <Card title={t('异常提醒')}>
      {alerts.length === 0 ? (
        <StateBlock
          title={t('暂无异常')}
          // Operators have read neither alerts nor models.
          hint={home.isAdmin && t('无未处理警报，错误率与模型状态均正常')}
        />
      ) : (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
        <section className="qc-home-alerts" tabIndex={0} aria-label={t('异常提醒')}>
          <RowLots
            rows={alerts}
            guessedRowHeight={ALERT_HEIGHT}
            wordsOf={wordsOf}
            draw={lot => lot.map(lineOf)}
          />
        </section>
      )}
      <p className="qc-home-foot">
        {t('本卡按近 24 小时总览与模型状态推导；逐条明细见「异常请求」与「审计记录」页。')}
      </p>
    </Card>
  )
}

interface OpsAlertLineProps {
  readonly alert: OpsAlert
  readonly isResolving: boolean
  readonly disabled: boolean
  readonly onResolve: (alertId: string) => void
}

function OpsAlertLine({ alert, isResolving, disabled, onResolve }: OpsAlertLineProps) {
  const { t } = useI18n()
  const { id, message, hits, lastSeenAt } = alert
  return (
    <Banner
      tone="danger"
      action={
        <button type="button" className="is-action" disabled={disabled} onClick={() => onResolve(id)}>
          {t(isResolving ? '处理中…' : '标记已处理')}
        </button>
      }
    >
      {t(message)}
      <small>
        {t('累计 {n} 次 · 最近 {time}', { n: formatCount(hits), time: formatDateTime(lastSeenAt) })}
      </small>
    </Banner>
  )
}
