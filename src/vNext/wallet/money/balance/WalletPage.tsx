import { ChevronRight } from 'lucide-react'
import { useMemo } from 'react'
import type { LedgerEntry } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { backTargetFor } from '../../../shell/kit/routing/backTarget'
import { routeHref } from '../../../shell/kit/routing/route'
import { useHashRoute } from '../../../shell/kit/routing/useHashRoute'
import {
  buttonClass,
  CacheStatus,
  Card,
  Loaded,
  PageHeader,
  Screen,
  Skeleton,
  StateBlock,
  TermHint,
} from '../../../shell/kit/ui'
import { LedgerEntryRow } from '../ledger/LedgerEntryRow'
import { BalanceCard } from './BalanceCard'
import { RedeemCard } from './RedeemCard'
import { useWalletPage } from './useWalletPage'
import { WalletLinks } from './WalletLinks'
import './walletPage.css'

/** What the user owns, the ways to more, and where it went of late. */
export function WalletPage() {
  const { t } = useI18n()
  const { path, query } = useHashRoute()
  const from = query.get('from')
  const { resource, wallet, entries, onRedeemed } = useWalletPage()

  return (
    <Screen
      split={resource.status !== 'error'}
      keep="page"
      header={
        <PageHeader
          title={t('钱包')}
          back={backTargetFor(path, query) ?? '/chat'}
          // Up here its coming and going moves nothing that is about to be pressed.
          actions={resource.refreshing && <CacheStatus state={resource} />}
        />
      }
    >
      <Loaded state={resource} skeleton={<WalletSkeleton />} noticeless>
        {data => (
          <>
            <div className="qc-stack">
              {resource.refreshError && <CacheStatus state={resource} onRetry={resource.refresh} />}
              <BalanceCard wallet={wallet ?? data.wallet} />
              <p className="qc-reservehint">
                {t('什么是「预留中」？')}
                <TermHint
                  text={t(
                    '正在生成的回答会先「按最大可能花费」占住一笔钱，生成结束按实际用量结算，多占的部分立刻退回。所以这个数字通常一会儿就归零。',
                  )}
                />
              </p>
              <div className="qc-topup">
                <a
                  className={buttonClass({ variant: 'primary', block: true })}
                  href={routeHref('/wallet/recharge', { from })}
                >
                  {t('充值')}
                </a>
                <a
                  className={buttonClass({ variant: 'text', small: true })}
                  href={routeHref('/wallet/orders', { from })}
                >
                  {t('查看充值记录')}
                </a>
              </div>
              <RedeemCard onRedeemed={onRedeemed} />
            </div>
            <div className="qc-stack">
              <WalletLinks from={from} />
              <RecentEntries entries={entries} from={from} />
            </div>
          </>
        )}
      </Loaded>
    </Screen>
  )
}

interface RecentEntriesProps {
  readonly entries: readonly LedgerEntry[]
  readonly from: string | null
}

function RecentEntries({ entries, from }: RecentEntriesProps) {
  const { t } = useI18n()
  const rows = useMemo(
    () => entries.map(entry => <LedgerEntryRow key={entry.id} entry={entry} from="wallet" />),
    [entries],
  )
  return (
    <Card
      flush
      aria-label={t('近期消费')}
      title={t('近期消费')}
      extra={
        <a className="qc-more" href={routeHref('/wallet/transactions', { from })}>
          {t('查看全部')}
          <ChevronRight size={14} className="qc-icon" />
        </a>
      }
    >
      {rows.length > 0 ? (
        <ul>{rows}</ul>
      ) : (
        <StateBlock title={t('还没有资金记录')} hint={t('兑换充值码或开始对话后，这里会展示每一笔变动')} />
      )}
    </Card>
  )
}

function WalletSkeleton() {
  const { t } = useI18n()
  return (
    <div className="qc-stack" role="status" aria-label={t('加载中')}>
      <Skeleton height={168} radius={20} />
      <Skeleton height={120} radius={16} />
      <Skeleton height={86} radius={16} />
      <Skeleton height={220} radius={16} />
    </div>
  )
}
