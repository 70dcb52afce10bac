import type { QichuanApi } from '../../core/api/QichuanApi'
import type { UsageSummary, Wallet } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { type CachedResourceState, useCachedResource } from '../../shell/data/useCachedResource'

/** What the user has left, and has spent this month. A part that could not be had is null. */
interface Profile {
  readonly wallet: Wallet | null
  readonly summary: UsageSummary | null
}

export type ProfileState = CachedResourceState<Profile>

export function useProfile(): ProfileState {
  const api = useApi()
  return useCachedResource('profile', () => loadProfile(api), [api])
}

async function loadProfile(api: QichuanApi): Promise<Profile> {
  const [wallet, summary] = await Promise.allSettled([api.wallet.get(), api.usage.summary()])
  if (wallet.status === 'rejected' && summary.status === 'rejected') throw wallet.reason
  return { wallet: partOf(wallet), summary: partOf(summary) }
}

const partOf = <T>(result: PromiseSettledResult<T>): T | null =>
  result.status === 'fulfilled' ? result.value : null
