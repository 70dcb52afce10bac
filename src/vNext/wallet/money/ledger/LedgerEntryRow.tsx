import { memo } from 'react'
import type { LedgerEntry, LedgerReferenceType } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime, formatMoney } from '../../../shell/kit/format'
import { routeHref } from '../../../shell/kit/routing/route'
import type { RoutePath } from '../../../shell/kit/routing/routeInfo'
import { Chip, classes, JoinDot } from '../../../shell/kit/ui'
import './ledgerEntryRow.css'
import { ledgerTypeInfo } from './ledgerTypes'

/** Where the user finds what moved the money. */
const CAUSE_PAGES: Readonly<Partial<Record<LedgerReferenceType, RoutePath>>> = {
  model_request: '/usage',
  recharge_order: '/wallet/orders',
  video_task: '/videos',
  video_compose: '/videos',
  storyboard: '/videos',
}

interface LedgerEntryRowProps {
  readonly entry: LedgerEntry
  /** The page that shows it, to which the way back leads. */
  readonly from: 'ledger' | 'wallet'
}

/** One movement of the balance: what, when, how much. */
export const LedgerEntryRow = memo(function LedgerEntryRow({ entry, from }: LedgerEntryRowProps) {
  const { t } = useI18n()
  const { type, description, amountMicrounits, availableAfterMicrounits, status, createdAt } = entry
  const { icon: Icon, label } = ledgerTypeInfo(type)
  const title = t(description || label)
  const page = CAUSE_PAGES[entry.referenceType]
  return (
    <li className={classes('qc-entry qc-ledgerline', page && 'is-link')}>
      <Icon size={18} className="qc-icon" />
      <div>
        <b>
          {page ? (
            <a className="qc-ledgercause" href={routeHref(page, { from })}>
              {title}
            </a>
          ) : (
            title
          )}
        </b>
        <small>
          {formatDateTime(createdAt)}
          <JoinDot />
          <span>
            {t('余额')} {formatMoney(availableAfterMicrounits)}
          </span>
        </small>
      </div>
      <span className="qc-entry-end">
        <b className={amountMicrounits > 0 ? 'is-in' : undefined}>
          {formatMoney(amountMicrounits, { signed: true })}
        </b>
        {status !== 'posted' && (
          <Chip tone={status === 'pending' ? 'warn' : 'neutral'}>
            {t(status === 'pending' ? '处理中' : '已冲正')}
          </Chip>
        )}
      </span>
    </li>
  )
})
