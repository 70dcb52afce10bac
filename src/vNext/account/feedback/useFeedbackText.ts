import { useEffect, useState } from 'react'
import { useSession } from '../../core/contexts'
import { cutText } from '../../core/cutText'
import { unfinishedStorage } from '../../core/storage/safe'
import { FEEDBACK_MAX_CHARS } from './feedbackSubmission'

const feedbackDraftKey = (userId: string) => `qc.vnext.feedback.draft.${userId}`

/**
 * What is written in the form. It outlives a reload and a sign-in that ends by itself; whoever leaves the page has
 * been asked, and gives it up.
 */
export function useFeedbackText(prefill: string) {
  const { user, store } = useSession()
  const userId = user?.id ?? ''
  const key = feedbackDraftKey(userId)
  const [text, setText] = useState(() => {
    const texts = [unfinishedStorage.get(key), prefill].filter(Boolean)
    return cutText(texts.join('\n\n'), FEEDBACK_MAX_CHARS)
  })

  useEffect(() => {
    if (text.trim()) unfinishedStorage.set(key, text)
    else unfinishedStorage.remove(key)
  }, [key, text])
  useEffect(() => {
    return () => {
      if (store.getUser()?.id === userId) unfinishedStorage.remove(key)
    }
  }, [store, userId, key])

  return [text, setText] as const
}
