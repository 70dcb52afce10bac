import { useCallback, useEffect, useRef, useState } from 'react'
import type { AdminFeedbackItem } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { type ApiError, toApiError } from '../../../core/errors'
import { useDependencies } from '../../../shell/kit/data/useDependencies'
import { markAdminFeedbackRead } from '../../../shell/kit/inbox'
import { markFeedbackSeen } from './markFeedbackSeen'

/** Whatever is shown counts as read, which lowers the number beside "反馈" in the navigation. */
export function useFeedbackSeen(items: readonly AdminFeedbackItem[]) {
  const api = useApi()
  const userId = useSession().user?.id
  const shown = useDependencies(items.map(({ id }) => id))
  const seen = useRef(new Set<string>())
  const [error, setError] = useState<ApiError | null>(null)
  const [attempt, setAttempt] = useState(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: of the items only their ids matter; another attempt starts another run.
  useEffect(() => {
    if (!userId) return
    let isCurrent = true
    markFeedbackSeen({
      ids: items.map(({ id }) => id),
      seen: seen.current,
      send: ids => api.admin.markFeedbackSeen({ ids }),
      onAnswer: unread => {
        setError(null)
        markAdminFeedbackRead(userId, unread)
      },
      isWanted: () => isCurrent,
    }).catch(failure => {
      if (isCurrent) setError(toApiError(failure))
    })
    return () => {
      isCurrent = false
    }
  }, [api, userId, shown, attempt])

  const retry = useCallback(() => setAttempt(count => count + 1), [])
  return { error, retry }
}
