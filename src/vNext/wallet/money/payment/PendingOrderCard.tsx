import { useI18n } from '../../../core/i18n/LanguageProvider'
import { routeHref } from '../../../shell/kit/routing/route'
import { Banner, Button, buttonClass, River, Spinner } from '../../../shell/kit/ui'
import { useRevealed } from '../../../shell/kit/ui/useRevealed'
import type { LocalRechargeOrder } from '../../recharge/localOrders'
import { PayLinkActions } from './PayLinkActions'
import './waiting.css'

export const GIVEN_UP_TEXT =
  '已经等了 5 分钟还没收到到账通知，自动查询先停了。这笔订单在支付平台那边可能仍然能付：去「充值记录」页看它的状态，重新下单前先确认这一笔没付过；若你确实付过却没到账，请带上这一笔的订单号在「反馈与建议」里找我们。'

interface PendingOrderCardProps {
  readonly order: LocalRechargeOrder
  readonly pollTimedOut: boolean
  /** Where the visit to the wallet came from. */
  readonly from: string | null
  readonly onCancel: () => void
  readonly onOpenResult: (opened: boolean) => void
}

/** The order that is being paid in another window. */
export function PendingOrderCard({
  order,
  pollTimedOut,
  from,
  onCancel,
  onOpenResult,
}: PendingOrderCardProps) {
  const { t } = useI18n()
  const card = useRevealed()
  const { orderNo, payUrl, paidLabel, creditLabel, opened, priceChange } = order
  const state = opened
    ? '已打开支付页面，付款成功后这里会自动到账。'
    : '浏览器拦住了支付页面，点下面的按钮再打开一次。'
  return (
    <section ref={card} tabIndex={-1} className="qc-waiting" role="status">
      {/* The stone lies still: nobody asks for the payment any more. */}
      <River bare={!pollTimedOut} />
      {!pollTimedOut && <Spinner size={40} />}
      <h2>{[t('等待支付完成'), paidLabel].filter(Boolean).join(' · ')}</h2>
      {creditLabel && <p className="qc-waiting-sum">{t('到账 {amount}', { amount: creditLabel })}</p>}
      <p>{t(pollTimedOut ? GIVEN_UP_TEXT : state)}</p>
      <p className="qc-order">{t('订单号 {orderNo}', { orderNo })}</p>
      {priceChange && (
        <div role="alert">
          <Banner tone="warn">{t(priceChange.template, priceChange.params)}</Banner>
        </div>
      )}
      <div className="qc-order-do">
        <PayLinkActions
          orderNo={orderNo}
          payUrl={payUrl}
          highlightPay={!opened}
          onOpenResult={onOpenResult}
        />
        {pollTimedOut && (
          <a
            className={buttonClass({ variant: 'text', small: true })}
            href={routeHref('/wallet/orders', { from })}
          >
            {t('查看充值记录')}
          </a>
        )}
        <Button small variant="text" onClick={onCancel}>
          {t('我不充了')}
        </Button>
      </div>
    </section>
  )
}
