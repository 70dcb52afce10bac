import { useCallback, useEffect, useRef, useState } from 'react'
import { useSession } from '../../core/contexts'
import { cutText } from '../../core/cutText'
import { recordOf } from '../../core/isRecord'
import { unfinishedDraftPrefix } from '../../core/storage/keys'
import { unfinishedStorage } from '../../core/storage/safe'
import {
  FEEDBACK_MAX_CHARS,
  type FeedbackDraft,
  type FeedbackSubmission,
  isSubmission,
  prepareFeedback,
} from './feedbackSubmission'

/** Told what has arrived: the form that shows the user's words, which need not be the one that sent them. */
const openForms = new Map<string, (sentText: string) => void>()

/**
 * What is written in the form, and what of it was sent without an answer. Both outlive a reload and a sign-in that
 * ends by itself. Whoever leaves the page has been asked, and gives them up, but for what is still on its way.
 */
export function useFeedbackDraft(prefill: string) {
  const { user, store } = useSession()
  const userId = user?.id ?? ''
  const place = `${unfinishedDraftPrefix(userId)}feedback`
  const [stored] = useState(() => recordOf(unfinishedStorage.getJson(place)))
  const [text, setText] = useState(() => {
    const texts = [typeof stored.text === 'string' && stored.text, prefill].filter(Boolean)
    return cutText(texts.join('\n\n'), FEEDBACK_MAX_CHARS)
  })
  const unanswered = useRef(isSubmission(stored.unanswered) ? stored.unanswered : null)
  const isOnItsWay = useRef(false)

  const keep = useCallback(() => {
    const { current } = unanswered
    // A picture is too large for the device, and gone from the form as well.
    const sent = current?.input.screenshot ? null : current
    if (text.trim()) unfinishedStorage.setJson(place, { text, unanswered: sent })
    else unfinishedStorage.remove(place)
  }, [place, text])
  useEffect(keep, [keep])
  useEffect(() => {
    openForms.set(place, sentText => {
      unanswered.current = null
      // What was added while it was on its way is the next feedback, without what has arrived.
      setText(now => (now.startsWith(sentText) ? now.slice(sentText.length) : now))
    })
    return () => {
      openForms.delete(place)
      if (store.getUser()?.id === userId && !isOnItsWay.current) unfinishedStorage.remove(place)
    }
  }, [store, userId, place])

  return {
    text,
    setText,
    deliver: async (draft: FeedbackDraft, send: (submission: FeedbackSubmission) => Promise<unknown>) => {
      unanswered.current = prepareFeedback(unanswered.current, draft)
      // Before anything is sent: the page may go away while it is.
      keep()
      isOnItsWay.current = true
      try {
        await send(unanswered.current)
        const tellForm = openForms.get(place)
        if (tellForm) tellForm(draft.text)
        else unfinishedStorage.remove(place)
      } finally {
        isOnItsWay.current = false
      }
    },
  }
}
