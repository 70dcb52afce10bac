import { useCallback, useState } from 'react'
import type { Wallet } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useBalanceNews } from '../../shell/kit/data/balanceNews'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { useLatest } from '../../shell/kit/data/useLatest'

export interface StudioWallet {
  /** As the last answer told it, whichever call that was. */
  readonly current: Wallet | undefined
  readonly replace: (wallet: Wallet) => void
  readonly reload: () => void
}

export function useWallet(): StudioWallet {
  const api = useApi()
  const { data, reload } = useAsyncResource(() => api.wallet.get(), [api], { keepDataOnError: true })
  useBalanceNews(reload)
  /** Counts until the balance itself has been read again. */
  const [told, setTold] = useState<{ readonly wallet: Wallet; readonly since: Wallet | undefined }>()
  const latest = useLatest(data)
  const replace = useCallback((wallet: Wallet) => setTold({ wallet, since: latest.current }), [latest])
  return { current: told && told.since === data ? told.wallet : data, replace, reload }
}
