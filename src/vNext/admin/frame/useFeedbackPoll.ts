import { useEffect, useState } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { useReturn } from '../../shell/kit/data/useReturn'
import { countTimesFeedbackRead, setAdminFeedbackUnread } from '../../shell/kit/inbox'

export const ADMIN_FEEDBACK_POLL_MS = 60_000

/** Keeps the number of unread feedback fresh while the console is open, and asks anew with each page. */
export function useFeedbackPoll(page: string): void {
  const api = useApi()
  const userId = useSession().user?.id
  const [returns, setReturns] = useState(0)
  useReturn(() => setReturns(count => count + 1))

  // biome-ignore lint/correctness/useExhaustiveDependencies: another page asks anew, and so does a return to it.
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
    void poll()
    const timer = setInterval(poll, ADMIN_FEEDBACK_POLL_MS)
    return () => {
      isOpen = false
      clearInterval(timer)
    }
  }, [api, userId, page, returns])
}
