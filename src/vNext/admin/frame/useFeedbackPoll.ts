import { useEffect } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { countTimesFeedbackRead, setAdminFeedbackUnread } from '../../shell/kit/inbox'

export const ADMIN_FEEDBACK_POLL_MS = 60_000

/** Keeps the number of unread feedback fresh while the console is open, and asks anew with each page. */
export function useFeedbackPoll(page: string): void {
  const api = useApi()
  const userId = useSession().user?.id

  // biome-ignore lint/correctness/useExhaustiveDependencies: another page asks anew.
  useEffect(() => {
    if (!userId) return
    let isOpen = true
    const poll = () => {
      const timesRead = countTimesFeedbackRead()
      const show = (count: number) => {
        if (isOpen && timesRead === countTimesFeedbackRead()) setAdminFeedbackUnread(userId, count)
      }
      return api.admin.feedbackUnreadCount().then(
        ({ count }) => show(count),
        () => show(0),
      )
    }
    const onVisibility = () => {
      if (!document.hidden) void poll()
    }
    void poll()
    const timer = setInterval(poll, ADMIN_FEEDBACK_POLL_MS)
    document.addEventListener('visibilitychange', onVisibility)
    return () => {
      isOpen = false
      clearInterval(timer)
      document.removeEventListener('visibilitychange', onVisibility)
    }
  }, [api, userId, page])
}
