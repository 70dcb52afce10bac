import { memo } from 'react'
import type { UsageRecord } from '../../core/api/types'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatDateTime, formatMoney } from '../../shell/kit/format'
import { Chip } from '../../shell/kit/ui'
import { CacheWriteBillingDetails } from '../CacheWriteBillingDetails'
import './usageEntry.css'
import { USAGE_STATUS_CHIPS, usageTokenText } from './usageTexts'

interface UsageEntryProps {
  readonly record: UsageRecord
  readonly modelName: string
}

/** One request: what it used and what it cost. */
export const UsageEntry = memo(function UsageEntry({ record, modelName }: UsageEntryProps) {
  const { t } = useI18n()
  const chip = USAGE_STATUS_CHIPS[record.status]
  return (
    <li className="qc-usage">
      <div className="qc-usage-name">
        <b className="qc-ellipsis" title={modelName}>
          {modelName}
        </b>
        <Chip tone="neutral">{record.source === 'app' ? 'App' : 'API'}</Chip>
        {chip && <Chip tone={chip.tone}>{t(chip.label)}</Chip>}
      </div>
      <UsageCostCell record={record} />
      <div>
        <OtherUser record={record} />
        <p>{usageTokenText(record)}</p>
      </div>
      <time dateTime={record.createdAt}>{formatDateTime(record.createdAt)}</time>
      <CacheWriteBillingDetails usage={record} />
      <LimitOverrun record={record} />
    </li>
  )
})

function UsageCostCell({ record: { status, costMicrounits } }: { record: UsageRecord }) {
  const { t } = useI18n()
  if (status === 'failed' && costMicrounits === 0) {
    return <span className="qc-usage-cost is-free">{t('未扣费')}</span>
  }
  return <b className="qc-usage-cost">{formatMoney(costMicrounits)}</b>
}

/** Some accounts see the requests of others too. */
function OtherUser({ record: { user } }: { record: UsageRecord }) {
  const { t } = useI18n()
  const ownId = useSession().user?.id
  if (!user || user.id === ownId) return null
  return (
    <p>
      {user.name}
      {user.memberNo && ` · ${t('编号 {no}', { no: user.memberNo })}`}
    </p>
  )
}

function LimitOverrun({ record }: { record: UsageRecord }) {
  const { t } = useI18n()
  if (!record.keyLimitOverrunMicrounits) return null
  return (
    <p className="is-warn">
      {t('超出密钥限额 {over}（发起时仅剩 {left}，实际用量由上游返回后才确定）', {
        over: formatMoney(record.keyLimitOverrunMicrounits),
        left: formatMoney(record.keyLimitHeadroomAtStartMicrounits ?? 0),
      })}
    </p>
  )
}
