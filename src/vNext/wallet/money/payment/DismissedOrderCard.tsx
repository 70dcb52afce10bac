import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Card } from '../../../shell/kit/ui'
import type { LocalRechargeOrder } from '../../recharge/localOrders'
import { PayLinkActions } from './PayLinkActions'
import { GIVEN_UP_TEXT } from './PendingOrderCard'

interface DismissedOrderCardProps {
  readonly order: LocalRechargeOrder
  readonly pollTimedOut: boolean
  readonly onResume: () => void
  readonly onOpenResult: (opened: boolean) => void
}

/** An order that was set aside and can still be paid. */
export function DismissedOrderCard({ order, pollTimedOut, onResume, onOpenResult }: DismissedOrderCardProps) {
  const { t } = useI18n()
  const { orderNo, payUrl, paidLabel } = order
  return (
    <Card className="qc-unpaid" aria-label={t('未付完的订单')}>
      <h2>{[t('还有一笔没付完的订单'), paidLabel].filter(Boolean).join(' · ')}</h2>
      <p className="qc-order qc-muted">{t('订单号 {orderNo}', { orderNo })}</p>
      <p className="qc-hint">
        {t(
          pollTimedOut
            ? GIVEN_UP_TEXT
            : '这笔订单还在支付平台那边。若你已经付款，到账后这里会自动提示；重新下单前先确认这一笔没付过。',
        )}
      </p>
      <div className="qc-order-do">
        <PayLinkActions orderNo={orderNo} payUrl={payUrl} onOpenResult={onOpenResult} />
        <Button small variant="text" onClick={onResume}>
          {t('继续等待')}
        </Button>
      </div>
    </Card>
  )
}
