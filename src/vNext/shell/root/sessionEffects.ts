import { useEffect, useLayoutEffect, useRef } from 'react'
import type { User } from '../../core/api/types'
import { detectSessionExpiry, markSessionSeen, noteTabUser } from '../../core/flags/sessionMarks'
import { makeUserSwitchGuard, wipeTabData } from '../../core/storage/wipe'
import { forgetPageBehind } from '../kit/routing/historyEntry'
import { leaveSignIn } from '../kit/routing/leaveSignIn'
import { isProtectedPath, replaceHash, signInHref } from '../kit/routing/route'
import { useHistoryEntryId } from '../kit/routing/useHashRoute'

/** Removes the local data of a user who has left, by a sign-out or a change of account. */
export function useUserSwitchWipe(userId: string | null): void {
  const guard = useRef(makeUserSwitchGuard())
  // Before the screens' own effects: they find the caches of a returning user open.
  useLayoutEffect(() => {
    guard.current(userId)
  }, [userId])

  // After the screens' own clean-up, which may still put a draft away.
  useEffect(() => {
    const left = noteTabUser(userId)
    if (left === null) return
    wipeTabData(left)
    forgetPageBehind()
  }, [userId])
}

interface SignInRedirectInput {
  readonly booted: boolean
  readonly user: User | null
  readonly path: string
}

export function useSignInRedirect({ booted, user, path }: SignInRedirectInput): void {
  const signedIn = user !== null
  const entryId = useHistoryEntryId()
  /** The steps of the history that nobody was signed in on. */
  const signedOutOn = useRef(new Set<string>())
  useEffect(() => {
    if (!signedIn) signedOutOn.current.add(entryId)
    if (!booted) return
    markSessionSeen(signedIn)
    // Another tab may have signed in while this one showed the form, or "back" finds one that is over.
    if (signedIn && signedOutOn.current.has(entryId)) leaveSignIn()
    if (signedIn || !isProtectedPath(path)) return
    replaceHash(signInHref('/login', path, detectSessionExpiry()))
  }, [booted, signedIn, path, entryId])
}
