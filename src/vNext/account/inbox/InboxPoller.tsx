import { useEffect } from 'react'
import { useApi } from '../../core/contexts'
import { useToast } from '../../shell/kit/ui'
import { pollInbox } from './inboxPolling'

/** Shows nothing itself: red dots, toasts and notifications do. */
export function InboxPoller({ userId }: { readonly userId: string }) {
  const api = useApi()
  const toast = useToast()
  useEffect(() => pollInbox({ api, userId, toast }), [api, userId, toast])
  return null
}
