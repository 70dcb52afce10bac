import { useEffect } from 'react'
import type { ModelList } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { type AsyncResourceState, useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { lastVisitOf } from './lastVisit'

/** The model list; until it has come, or where it does not come, the one of the last visit. */
export function useStudioModels(userId: string): AsyncResourceState<ModelList> {
  const api = useApi()
  const state: AsyncResourceState<ModelList> = useAsyncResource(() => api.models.list(), [api], {
    // The form would change under an order whose answer was lost, and asking again would order something else.
    readAgain: async () => state.data ?? api.models.list(),
  })
  const visit = lastVisitOf(api, userId)
  const { data } = state
  useEffect(() => {
    if (data) visit.models = data
  }, [visit, data])
  return state.status !== 'ready' && !data && visit.models ? { ...state, data: visit.models } : state
}
