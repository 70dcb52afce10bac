import { useI18n } from '../../core/i18n/LanguageProvider'
import { useBackOnline } from '../../shell/kit/data/useBackOnline'
import { formatBalance, formatGroupedNumber, formatMoney, NO_VALUE } from '../../shell/kit/format'
import { routeHref } from '../../shell/kit/routing/route'
import { Amount, buttonClass, River, Skeleton } from '../../shell/kit/ui'
import { CountUpAmount } from './CountUpAmount'
import type { ProfileState } from './useProfile'

/** What is left, what went this month, and the way to more. */
export function BalanceHero({ profile }: { readonly profile: ProfileState }) {
  const { t } = useI18n()
  const { wallet, summary } = profile.data ?? {}
  const isFirstLoad = !wallet && (profile.status === 'loading' || profile.refreshing)
  const trouble = isFirstLoad ? null : troubleOf(profile)
  useBackOnline(() => trouble?.retry())
  return (
    <section className="qc-hero me2-hero" aria-label={t('余额与本月用量')}>
      <River x="82%" y="34%" />
      <p className="qc-hero-label">
        {t('当前余额')}
        {wallet && profile.refreshing && <small role="status">{t('更新中…')}</small>}
      </p>
      {isFirstLoad && <Skeleton width={168} height={44} />}
      {isFirstLoad && !summary && <Skeleton width={140} height={20} />}
      {wallet && <CountUpAmount text={formatBalance(wallet.availableMicrounits)} />}
      {!wallet && !isFirstLoad && <Amount>{NO_VALUE}</Amount>}
      {summary && (
        <p className="me2-month">
          {t('本月 {n} 次调用 · {cost}', {
            n: formatGroupedNumber(summary.requests),
            cost: formatMoney(summary.costMicrounits, { maxFrac: 4 }),
          })}
        </p>
      )}
      {trouble && (
        <p className="me2-trouble" role="alert">
          {t(trouble.text)}
          <button type="button" onClick={trouble.retry}>
            {t('重试')}
          </button>
        </p>
      )}
      <a className={buttonClass({ variant: 'primary' })} href={routeHref('/wallet/recharge', { from: 'me' })}>
        {t('去充值')}
      </a>
    </section>
  )
}

function troubleOf({ status, data, error, refreshError, reload, refresh }: ProfileState) {
  if (status === 'error') return { text: error.message, retry: reload }
  if (!data?.wallet) return { text: '余额没取到，请稍后重试', retry: reload }
  return refreshError && { text: '刷新失败，显示的是上次成功加载的数据', retry: refresh }
}
