import type { RechargeOrder } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { BusyButton, Chip, type ChipTone } from '../../../shell/kit/ui'
import { canRepayOrder, orderStatusText } from '../../recharge/orders'
import { CopyOrderNo } from '../payment/PayLinkActions'
import './rechargeOrderRow.css'

const STATUS_TONES: Readonly<Record<string, ChipTone>> = { pending: 'warn', paid: 'ok' }

interface RechargeOrderRowProps {
  readonly order: RechargeOrder
  /** Its payment page is being asked for. */
  readonly busy: boolean
  readonly onRepay: (order: RechargeOrder) => void
}

export function RechargeOrderRow({ order, busy, onRepay }: RechargeOrderRowProps) {
  const { t } = useI18n()
  const { orderNo, status, displayPaid, displayCredit, channelLabel, createdAt } = order
  return (
    <li className="qc-payorder">
      <p className="qc-payorder-sum">
        <b>{displayPaid}</b>
        <Chip tone={STATUS_TONES[status] ?? 'neutral'}>{t(orderStatusText(status))}</Chip>
      </p>
      <p className="qc-payorder-facts">
        {[t(channelLabel), t('到账 {amount}', { amount: displayCredit }), formatDateTime(createdAt)].join(
          ' · ',
        )}
      </p>
      <p className="qc-order">{t('订单号 {orderNo}', { orderNo })}</p>
      <div className="qc-payorder-do">
        <CopyOrderNo orderNo={orderNo} />
        {canRepayOrder(order) && (
          <BusyButton
            small
            variant={status === 'pending' ? 'primary' : 'plain'}
            busy={busy}
            onClick={() => onRepay(order)}
          >
            {t('重新支付')}
          </BusyButton>
        )}
      </div>
    </li>
  )
}
