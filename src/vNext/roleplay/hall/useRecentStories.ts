import type { Conversation } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { type AsyncResourceState, useAsyncResource } from '../../shell/kit/data/useAsyncResource'

/** The latest stories, for the way back into one. Where they are missing, so is that way. */
export function useRecentStories(): AsyncResourceState<readonly Conversation[]> {
  const api = useApi()
  return useAsyncResource(async () => {
    const { items } = await api.conversations.list({ kind: 'roleplay', excludeDivination: true, limit: 50 })
    return items
  }, [api])
}
