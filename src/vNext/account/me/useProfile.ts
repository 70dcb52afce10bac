import type { UsageSummary, Wallet } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { type CachedResourceState, useCachedResource } from '../../shell/kit/data/useCachedResource'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useReturn } from '../../shell/kit/data/useReturn'

/** What the user has left, and has spent this month. A part that could not be had is null. */
interface Profile {
  readonly wallet: Wallet | null
  readonly summary: UsageSummary | null
}

export type ProfileState = CachedResourceState<Profile>

export function useProfile(): ProfileState {
  const api = useApi()
  const load = async (): Promise<Profile> => {
    const [wallet, summary] = await Promise.allSettled([api.wallet.get(), api.usage.summary()])
    // A balance that is known stays in sight and is called old; it does not give way to none.
    const isLost = summary.status === 'rejected' || Boolean(shown.current?.wallet)
    if (wallet.status === 'rejected' && isLost) throw wallet.reason
    return { wallet: partOf(wallet), summary: partOf(summary) }
  }
  const profile = useCachedResource('profile', load, [api])
  const shown = useLatest(profile.data)
  useReturn(profile.refresh)
  return profile
}

const partOf = <T>(result: PromiseSettledResult<T>): T | null =>
  result.status === 'fulfilled' ? result.value : null
