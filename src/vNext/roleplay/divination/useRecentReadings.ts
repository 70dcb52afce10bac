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
  const recent = useAsyncResource(() => {
    loading.current = api.conversations.list({ kind: 'divination', limit: 20 }).then(({ items }) => items)
    return loading.current
  }, [api])
  const latestOf = useCallback(async (cardId: string) => {
    const readings = await loading.current.catch(() => [])
    return latestConversationByCharacter(readings).get(cardId) ?? null
  }, [])
  return { readings: recent.data ?? [], latestOf }
}
