import { useCallback, useRef } from 'react'
import type { MemoryList } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { API_ERROR_CODES, isApiError } from '../../core/errors'
import { type AsyncResourceState, useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useLocalChanges } from '../../shell/kit/data/useLocalChanges'
import { useReturn } from '../../shell/kit/data/useReturn'

export interface Memories {
  readonly state: AsyncResourceState<MemoryList | null>
  /** Null where the backend keeps no memories; undefined while nothing is known. */
  readonly list: MemoryList | null | undefined
  /** Shows a change that the backend has confirmed, and asks for its list again. */
  readonly change: (next: (list: MemoryList) => MemoryList) => void
}

export function useMemories(): Memories {
  const api = useApi()
  const changes = useRef(0)
  const load = async (): Promise<MemoryList | null> => {
    const before = changes.current
    const answer = await api.memories.list().catch(missingServiceAsNull)
    // An answer from before a change would bring back what was deleted.
    return before === changes.current ? answer : (shown.current ?? answer)
  }
  const state = useAsyncResource(load, [api], { keepDataOnError: true })
  const [list, changeList] = useLocalChanges(isSignedOff(state.error) ? undefined : state.data)
  const shown = useLatest(list)

  const { reload } = state
  // The chat adds to them, perhaps in another tab.
  useReturn(reload)
  const change = useCallback(
    (next: (list: MemoryList) => MemoryList) => {
      changes.current += 1
      changeList(list => list && next(list))
      reload()
    },
    [changeList, reload],
  )
  return { state, list, change }
}

function missingServiceAsNull(error: unknown): null {
  if (isApiError(error) && error.code === API_ERROR_CODES.NOT_FOUND) return null
  throw error
}

/** What the user may no longer see must not stay on screen. */
const isSignedOff = (error: unknown): boolean =>
  isApiError(error) && (error.status === 401 || error.status === 403)
