import type { UpstreamBalance } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { Chip } from '../../../shell/kit/ui'
import { upstreamBalanceScope } from './balanceScope'
import { formatUpstreamAmount, upstreamAmountParts } from './upstreamAmount'

interface BalanceRowProps {
  readonly source: UpstreamBalance
  readonly now: number
  /** The last refresh failed: whatever the source says of itself, its figure is an old one. */
  readonly isUnconfirmed: boolean
}

export function BalanceRow({ source, now, isUnconfirmed }: BalanceRowProps) {
  const { t } = useI18n()
  const { name, amountMicrounits, currency, estimatedCnyMicrounits, lastError, note } = source
  const { scopeLabel, lastSuccessAt, hasOldValue } = upstreamBalanceScope(source, now)
  const isOld = hasOldValue || (isUnconfirmed && amountMicrounits !== null)
  const [figure, unit] = upstreamAmountParts(amountMicrounits, currency)
  return (
    <li>
      <div>
        <b>{name}</b>
        <Chip tone="neutral">{t(scopeLabel)}</Chip>
        {isOld && <Chip tone="warn">{t('旧值')}</Chip>}
        <small>
          {lastSuccessAt ? (
            <>
              {t('上次成功读取')} <time dateTime={lastSuccessAt}>{formatDateTime(lastSuccessAt)}</time>
            </>
          ) : (
            t('没有成功读取时间，金额尚未核实')
          )}
          {lastError && (
            <>
              {'\u00a0· '}
              <span className="is-warn">{t('刷新失败：{reason}', { reason: lastError })}</span>
            </>
          )}
          {note && ` · ${note}`}
        </small>
      </div>
      <p>
        <b>{figure}</b>
        {unit && ` ${unit}`}
        {estimatedCnyMicrounits != null && (
          <small>
            {t('按填写充值价折算')}{' '}
            <span>
              {formatUpstreamAmount(estimatedCnyMicrounits, 'CNY')}
              {isOld && t('（{note}）', { note: t('旧值') })}
            </span>
          </small>
        )}
      </p>
    </li>
  )
}
