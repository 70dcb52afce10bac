import { useCallback, useState } from 'react'
import type { LedgerEntry, Wallet } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useBalanceNews } from '../../../shell/kit/data/balanceNews'
import { type CachedResourceState, useCachedResource } from '../../../shell/kit/data/useCachedResource'
import type { Redemption } from './redeemCode'

interface WalletPageData {
  readonly wallet: Wallet
  readonly transactions: readonly LedgerEntry[]
}

interface WalletPageState {
  readonly resource: CachedResourceState<WalletPageData>
  /** Newer than the loaded one; null while there is none. */
  readonly wallet: Wallet | null
  /** The loaded entries, below those that came of codes redeemed since. */
  readonly entries: readonly LedgerEntry[]
  readonly onRedeemed: (redemption: Redemption) => void
}

/** Balance and last movements. What a redemption answers shows at once and until the backend says it too. */
export function useWalletPage(): WalletPageState {
  const api = useApi()
  const resource = useCachedResource<WalletPageData>('wallet', async () => {
    const [wallet, { items }] = await Promise.all([api.wallet.get(), api.wallet.transactions()])
    return { wallet, transactions: items }
  }, [api])
  const [redeemed, setRedeemed] = useState<{ wallet: Wallet; over: WalletPageData | undefined } | null>(null)
  const [added, setAdded] = useState<readonly LedgerEntry[]>([])
  const { status, data, stale, refresh } = resource
  useBalanceNews(refresh)

  // An answer that was asked for before the redemption must not show the old balance once more.
  const isKnown =
    redeemed !== null &&
    status === 'ready' &&
    !stale &&
    data !== redeemed.over &&
    Date.parse(data.wallet.updatedAt) >= Date.parse(redeemed.wallet.updatedAt)
  if (isKnown) setRedeemed(null)

  const onRedeemed = useCallback(
    ({ transaction, wallet }: Redemption) => {
      setRedeemed({ wallet, over: data })
      setAdded(entries => [transaction, ...entries])
    },
    [data],
  )

  const loaded = data?.transactions ?? []
  const unlisted = added.filter(({ id }) => !loaded.some(entry => entry.id === id))
  return {
    resource,
    wallet: redeemed?.wallet ?? null,
    entries: unlisted.length > 0 ? [...unlisted, ...loaded] : loaded,
    onRedeemed,
  }
}
