import { Check } from 'lucide-react'
import type { Wallet } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatBalance } from '../../../shell/kit/format'
import { routeHref } from '../../../shell/kit/routing/route'
import { Banner, Button, buttonClass, River } from '../../../shell/kit/ui'
import { useRevealed } from '../../../shell/kit/ui/useRevealed'
import './waiting.css'

interface RechargeSuccessCardProps {
  readonly wallet: Wallet
  /** Further orders that can still be paid. */
  readonly unpaidOrderNos: readonly string[]
  readonly onAgain: () => void
}

export function RechargeSuccessCard({ wallet, unpaidOrderNos, onAgain }: RechargeSuccessCardProps) {
  const { t } = useI18n()
  const card = useRevealed()
  return (
    <section ref={card} tabIndex={-1} className="qc-waiting" role="status">
      <River bare />
      <Check size={22} className="qc-icon" />
      <h2>{t('充值成功')}</h2>
      <p className="qc-waiting-sum">
        {t('当前可用余额 {amount}', { amount: formatBalance(wallet.availableMicrounits) })}
      </p>
      {unpaidOrderNos.length > 0 && (
        <div role="alert">
          <Banner tone="warn">
            {t(
              '到账的只是其中一笔。你还有 {count} 笔订单在支付平台那边仍然可以付款：{orderNos}。不打算再充就别去付它们（付了就是又充一笔）；若你其实已经付过，额度照样会到账。下面还留着这几笔的订单号和入口。',
              { count: unpaidOrderNos.length, orderNos: unpaidOrderNos.join(t('、')) },
            )}
          </Banner>
        </div>
      )}
      <div className="qc-order-do">
        <a className={buttonClass({ variant: 'primary', small: true })} href={routeHref('/chat')}>
          {t('去聊天')}
        </a>
        <Button small onClick={onAgain}>
          {t('再充一笔')}
        </Button>
      </div>
    </section>
  )
}
