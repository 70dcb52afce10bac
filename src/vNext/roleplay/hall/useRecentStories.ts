import type { Conversation } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useAsyncResource } from '../../shell/data/useAsyncResource'

/** The latest stories, for the way back into one. Where they are missing, so is that way. */
export function useRecentStories(): readonly Conversation[] | undefined {
  const api = useApi()
  const stories = useAsyncResource(
    () => api.conversations.list({ kind: 'roleplay', excludeDivination: true, limit: 50 }),
    [api],
  )
  return stories.data?.items
}
