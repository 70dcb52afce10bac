import { useState } from 'react'
import type { RechargePackage } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { routeHref } from '../../../shell/kit/routing/route'
import {
  BusyButton,
  buttonClass,
  Chip,
  ConfirmDialog,
  Picks,
  Tiles,
  useFocusAgain,
} from '../../../shell/kit/ui'
import { dismissedOrders, firstActiveOrder } from '../../recharge/localOrders'
import { PAY_CHANNEL_HINTS } from '../../recharge/orders'
import { ActionError } from '../ActionError'
import { CodeShopLink } from './CodeShopLink'
import { DismissedOrderCard } from './DismissedOrderCard'
import { EarlierOrder } from './EarlierOrder'
import './onlineRecharge.css'
import type { OrderDesk, OrderDeskState } from './orderDesk'
import { PendingOrderCard } from './PendingOrderCard'
import type { Purchase } from './usePurchase'

interface OnlineRechargeProps {
  readonly purchase: Purchase
  readonly desk: OrderDesk
  readonly state: OrderDeskState
  /** Where the visit to the wallet came from. */
  readonly from: string | null
}

/** An amount and a way to pay; then the order that waits for the money. */
export function OnlineRecharge({ purchase, desk, state, from }: OnlineRechargeProps) {
  const { t } = useI18n()
  const [askedNo, askAbout] = useState<string | null>(null)
  const focusAgain = useFocusAgain()
  const active = firstActiveOrder(state.orders)
  const chosen = purchase.packages.find(({ id }) => id === purchase.packageId)
  const isLocked = purchase.busy || active !== null
  const { packageId, channelId } = active ?? purchase
  const cardOf = (orderNo: string) => ({
    pollTimedOut: state.givenUp.includes(orderNo),
    onOpenResult: (opened: boolean) => desk.reopened(orderNo, opened),
  })

  return (
    <>
      <div className="qc-stack">
        <section className="qc-paychoice" aria-label={t('选择充值金额')}>
          <h2 className="qc-section-title">{t('选择金额')}</h2>
          <div className="qc-packs">
            <Tiles
              label={t('充值金额档位')}
              value={packageId}
              disabled={isLocked}
              onChange={purchase.choosePackage}
              options={purchase.packages.map(pack => ({
                value: pack.id,
                label: <PackageText pack={pack} />,
              }))}
            />
          </div>
        </section>
        <section className="qc-paychoice" aria-label={t('选择支付方式')}>
          <h2 className="qc-section-title">{t('支付方式')}</h2>
          <Picks
            label={t('支付方式')}
            value={channelId}
            disabled={isLocked}
            onChange={purchase.chooseChannel}
            options={purchase.channels.map(({ id, label }) => {
              const hint: string | undefined = PAY_CHANNEL_HINTS[id]
              return { value: id, label: t(label), hint: hint && t(hint) }
            })}
          />
        </section>
      </div>

      <div className="qc-stack">
        {dismissedOrders(state.orders).map(order => (
          <DismissedOrderCard
            key={order.orderNo}
            order={order}
            {...cardOf(order.orderNo)}
            onResume={() => desk.waitOn(order.orderNo)}
          />
        ))}
        {active ? (
          <PendingOrderCard
            key={active.orderNo}
            order={active}
            {...cardOf(active.orderNo)}
            from={from}
            onCancel={() => askAbout(active.orderNo)}
          />
        ) : (
          <div className="qc-paydo" {...focusAgain}>
            {chosen && (
              <p className="qc-paysum" aria-hidden="true">
                <PackageText pack={chosen} />
              </p>
            )}
            <BusyButton
              variant="primary"
              busy={purchase.busy}
              disabled={!purchase.isReady}
              onClick={purchase.pay}
            >
              {t('去支付')}
            </BusyButton>
            <CodeShopLink className={buttonClass()}>{t('去店铺买充值码（微信/支付宝）')}</CodeShopLink>
            <nav className="qc-paylinks">
              <a
                className={buttonClass({ variant: 'text', small: true })}
                href={routeHref('/wallet', { from })}
              >
                {t('有充值码？去兑换')}
              </a>
              <a
                className={buttonClass({ variant: 'text', small: true })}
                href={routeHref('/wallet/orders', { from })}
              >
                {t('查看充值记录')}
              </a>
            </nav>
            <ActionError error={purchase.error} onRetry={purchase.pay} />
            {/* Below all that can be pressed, which it must not move when it comes. */}
            {state.orders.length === 0 && <EarlierOrder from={from} />}
          </div>
        )}
        <p className="qc-hint qc-paynote">
          {t(
            '支付由微信支付、支付宝官方渠道处理，栖川不接触你的银行卡信息。付款后额度通常几秒内到账；若超过 5 分钟未到账，请在「反馈与建议」里带上订单号联系我们。',
          )}
        </p>
      </div>

      <ConfirmDialog
        open={active !== null && askedNo === active.orderNo}
        title={t('先不付这一笔？')}
        message={t(
          '栖川撤不掉支付平台那边的订单：如果你其实已经付了款，额度照样会到账。订单号会留在这一页，方便你查证或联系客服。',
        )}
        confirmText="先不付了"
        onConfirm={() => {
          askAbout(null)
          if (active) desk.setAside(active.orderNo)
        }}
        onCancel={() => askAbout(null)}
      />
    </>
  )
}

function PackageText({ pack }: { readonly pack: RechargePackage }) {
  const { t } = useI18n()
  const { displayPaid, displayCredit, paidAmountMicrounits, creditAmountMicrounits, bonusLabel } = pack
  return (
    <>
      <b>{displayPaid}</b>
      <small>
        {creditAmountMicrounits > paidAmountMicrounits
          ? t('到账 {amount}', { amount: displayCredit })
          : t('到账等额')}
      </small>
      {bonusLabel && <Chip tone="accent">{t(bonusLabel)}</Chip>}
    </>
  )
}
