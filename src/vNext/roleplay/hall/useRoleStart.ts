import { useLayoutEffect, useRef, useState } from 'react'
import type { Conversation } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { isApiError, writeFailure } from '../../core/errors'
import { setChatHandoff } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { createIdempotentAction } from '../../core/idempotency'
import { forgetWithUser } from '../../core/userMemory'
import { isInDoubt, readAgainInDoubt } from '../../shell/kit/data/doubt'
import { useToast } from '../../shell/kit/ui'

interface PendingStart {
  readonly userId: string
  readonly cardId: string
  /** Kept until a start of this card succeeds: a retry can then never begin a second story. */
  readonly key: string
}

export interface RoleStart extends PendingStart {
  /** No longer true once the user has left the page, signed out or changed. */
  readonly isCurrent: () => boolean
}

/** A conversation that was found or made, and the way to the chat that it waits for. */
interface Arrival {
  readonly conversation: Conversation
  readonly enter: (userId: string) => void
}

/** Outlives the sheet that was pressed: whoever closes it and presses again gets the story that is being made. */
let pending: PendingStart | null = null
forgetWithUser(() => {
  pending = null
})

/** Whoever has found a story in a list and presses its card again wants another one. */
export function forgetStart({ characterId }: Conversation): void {
  if (pending?.cardId === characterId) pending = null
}

/** Leads the chat into a story that was found in a list. */
export function handOverStory(userId: string, conversation: Conversation): void {
  forgetStart(conversation)
  setChatHandoff(userId, { conversation })
}

/** The way from a card into its story: one at a time, and never for a user who is gone. */
export function useRoleStart() {
  const api = useApi()
  const { user, store } = useSession()
  const { t } = useI18n()
  const toast = useToast()
  const userId = user?.id
  const running = useRef<PendingStart | null>(null)
  const [startingId, setStartingId] = useState<string | null>(null)

  // The store tells of a new user before this page is drawn again for them.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another client ends what the last one began.
  useLayoutEffect(() => {
    const abandon = () => {
      running.current = null
      setStartingId(null)
    }
    const unsubscribe = store.subscribe(() => {
      if (store.getUser()?.id !== userId) abandon()
    })
    return () => {
      unsubscribe()
      abandon()
    }
  }, [api, store, userId])

  /** `failureText` is a text key, for failures that bring no words of their own. */
  const start = async (cardId: string, open: (start: RoleStart) => Promise<Arrival>, failureText: string) => {
    if (running.current || userId === undefined) return
    const wanted = pending
    const own: PendingStart =
      wanted?.userId === userId && wanted.cardId === cardId
        ? wanted
        : { userId, cardId, key: createIdempotentAction('role-start').key }
    const isCurrent = () => running.current === own && store.getUser()?.id === userId
    pending = own
    running.current = own
    setStartingId(cardId)
    try {
      const { conversation, enter } = await open({ ...own, isCurrent })
      if (!isCurrent()) return
      pending = null
      setChatHandoff(userId, { conversation })
      enter(userId)
    } catch (failure) {
      const error = isApiError(failure) ? failure : null
      // The story may have begun: the lists show it then, and another press leads into it.
      if (error && isInDoubt(error)) readAgainInDoubt()
      if (isCurrent()) toast((error && writeFailure(error, true).message) || t(failureText))
    } finally {
      if (isCurrent()) {
        running.current = null
        setStartingId(null)
      }
    }
  }
  return { start, startingId }
}
