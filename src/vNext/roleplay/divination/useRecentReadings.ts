import { useCallback, useRef } from 'react'
import type { Conversation } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { latestConversationByCharacter } from './halls'

interface RecentReadings {
  readonly readings: readonly Conversation[]
  /** The latest one with a card. Whoever asks before they are loaded waits for them. */
  readonly latestOf: (cardId: string) => Promise<Conversation | null>
}

/** What was asked in the halls of late. Where it cannot be loaded, there is nothing to go back to. */
export function useRecentReadings(): RecentReadings {
  const api = useApi()
  const loading = useRef<Promise<readonly Conversation[]>>(Promise.resolve([]))
  const load = useCallback(() => {
    loading.current = api.conversations.list({ kind: 'divination', limit: 20 }).then(({ items }) => items)
    return loading.current
  }, [api])
  const recent = useAsyncResource(load, [api])
  const latestOf = useCallback(
    async (cardId: string) => {
      // The line may be back since they were asked for last.
      const readings = await loading.current.catch(load).catch(() => [])
      return latestConversationByCharacter(readings).get(cardId) ?? null
    },
    [load],
  )
  return { readings: recent.data ?? [], latestOf }
}
