/*
 * Loads the quota list and lays local changes over it, so a quota passed through `change` shows
 * without another request.
 */
import { useApi } from '../../../core/contexts'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useLocalChanges } from '../../../shell/kit/data/useLocalChanges'

export type SearchQuotasState = ReturnType<typeof useSearchQuotas>

/** How many searches are left with each provider. */
export function useSearchQuotas() {
  const api = useApi()
  const read = useAsyncResource(() => api.admin.webSearchQuota(), [api])
  const [quotas, change] = useLocalChanges(read.data)
  return {
    read,
    isLoading: read.status === 'loading',
    // Undefined until the list is there, and also for a provider that it does not contain.
    quotaOf: (id: string) => quotas?.items.find(({ provider }) => provider === id),
    change,
  }
}
