import { getNativePlatform } from '../../../core/device/platform'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { routeHref } from '../../../shell/kit/routing/route'
import { buttonClass, Card, Chip } from '../../../shell/kit/ui'
import { CODE_SHOP_URL } from '../../recharge/codeShop'
import { CodeShopLink } from './CodeShopLink'

const STEPS = [
  '前往官方店铺，选择面额并完成支付（手机购买推荐支付宝）',
  '支付成功后自动发出充值码',
  '回到钱包页兑换，余额立即到账',
] as const

/** The way to top up where nothing can be paid online. */
export function CodeRechargeCard({ from }: { readonly from: string | null }) {
  const { t } = useI18n()
  const isIosApp = getNativePlatform() === 'ios-app'
  const hasShop = !isIosApp && CODE_SHOP_URL !== ''
  return (
    <Card
      className="qc-coderecharge"
      aria-label={t('充值方式')}
      title={t('充值码充值')}
      extra={<Chip tone="accent">{t('官方渠道')}</Chip>}
    >
      {isIosApp && (
        <p className="qc-hint">{t('iOS 版暂未开放应用内购买；已有充值码可直接兑换，余额立即到账')}</p>
      )}
      {hasShop && (
        <>
          <p className="qc-hint">{t('微信、支付宝均可购买，系统自动发码，即买即到账')}</p>
          <ol>
            {STEPS.map(step => (
              <li key={step}>{t(step)}</li>
            ))}
          </ol>
          <CodeShopLink className={buttonClass({ variant: 'primary' })}>{t('去购买充值码')}</CodeShopLink>
        </>
      )}
      <a
        className={buttonClass({ variant: hasShop ? 'text' : 'primary' })}
        href={routeHref('/wallet', { from })}
      >
        {t(hasShop ? '已有充值码？去兑换' : '去兑换充值码')}
      </a>
    </Card>
  )
}
