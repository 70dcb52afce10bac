import { ChevronRight } from 'lucide-react'
import type { AdminModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { routeHref } from '../../../shell/kit/routing/route'
import { Card, classes, MODEL_STATUS_LABELS, StatusDot } from '../../../shell/kit/ui'
import { RowLots } from '../../../shell/kit/ui/table/RowLots'
import { isFailing } from './homeAlerts'

const ROW_HEIGHT = 37
const ROWS_PER_LOT = 4
const wordsOf = ({ displayName }: AdminModel) => displayName

export function ModelStatusCard({ models }: { readonly models: readonly AdminModel[] }) {
  const { t } = useI18n()
  return (
    <Card
      title={t('模型服务状态')}
      extra={
        <a className="qc-more" href={routeHref('/admin/models')}>
          {t('管理模型')}
          <ChevronRight size={14} className="qc-icon" />
        </a>
      }
    >
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it */}
      <section className="qc-home-models" tabIndex={0} aria-label={t('模型服务状态')}>
        <RowLots
          rows={models}
          lotSize={ROWS_PER_LOT}
          guessedRowHeight={ROW_HEIGHT}
          wordsOf={wordsOf}
          draw={lot =>
            lot.map(({ id, displayName, vendor, status }) => (
              <p key={id}>
                <StatusDot status={status} />
                <span className="qc-ellipsis">{displayName}</span>
                <small>{vendor && t(vendor)}</small>
                <span className={classes('qc-home-status', isFailing(status) && 'is-warn')}>
                  {t(MODEL_STATUS_LABELS[status])}
                </span>
              </p>
            ))
          }
        />
      </section>
    </Card>
  )
}
