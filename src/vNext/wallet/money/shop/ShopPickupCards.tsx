import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BusyButton, Button, Card, CopyButton, FieldError } from '../../../shell/kit/ui'
import '../payment/orderNo.css'
import './shopPickup.css'
import { useShopPickup } from './useShopPickup'

/** What was bought in the outside shop; only the phone shell knows of it. */
export function ShopPickupCards() {
  const { t } = useI18n()
  const { pickup, checking, check, redeeming, error, redeem, dismiss } = useShopPickup()
  if (!pickup) return null
  const orderNo = <p className="qc-order qc-muted">{t('订单号 {orderNo}', { orderNo: pickup.tradeNo })}</p>

  if (pickup.phase === 'waiting') {
    return (
      <Card className="qc-shoporder" aria-label={t('店铺买码订单')} title={t('有一笔店铺买码订单')}>
        {orderNo}
        <p className="qc-hint">{t('已付款的话点「刷新」取回充值码；没付款可以忽略，订单会自动关闭。')}</p>
        <div className="qc-shoporder-do">
          <BusyButton small variant="primary" busy={checking} onClick={check}>
            {t('刷新')}
          </BusyButton>
          <Button small variant="text" onClick={dismiss}>
            {t('不再提示')}
          </Button>
        </div>
      </Card>
    )
  }
  return (
    <Card className="qc-shoporder" role="status" title={t('店铺买码订单已发码')}>
      {orderNo}
      <p className="qc-hint">{t('已为你自动取回充值码，点「立即兑换」直接入账本账号。')}</p>
      <ul>
        {pickup.cards.map(card => (
          <li key={card}>
            <code>{card}</code>
            <CopyButton small variant="text" text={card} failed="复制失败，请手动选中充值码" />
          </li>
        ))}
      </ul>
      {error && <FieldError>{error.message}</FieldError>}
      <div className="qc-shoporder-do">
        <BusyButton small variant="primary" busy={redeeming} onClick={redeem}>
          {t('立即兑换')}
        </BusyButton>
        <Button small variant="text" disabled={redeeming} onClick={dismiss}>
          {t('已拿到码，不再提示')}
        </Button>
      </div>
    </Card>
  )
}
