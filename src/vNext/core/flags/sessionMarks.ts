import { isRecord } from '../isRecord'
import { deviceStorage, tabStorage, unfinishedStorage } from '../storage/safe'

// These marks let the sign-in page tell a session that ended by itself from a sign-out.

export const SESSION_MARK_WINDOW_MS = 30_000

const SESSION_SEEN_KEY = 'qc.vnext.sessionSeen'
/** Marks on the device are seen by every tab; each tab remembers which of them it has consumed. */
const LOGOUT_INTENT = { key: 'qc.vnext.logoutIntent', consumedKey: 'qc.vnext.logoutIntentConsumed' }
const SESSION_EXPIRED = { key: 'qc.vnext.sessionExpired', consumedKey: 'qc.vnext.sessionExpiredConsumed' }

export function markSessionSeen(hasUser: boolean): void {
  if (hasUser) tabStorage.set(SESSION_SEEN_KEY, '1')
}

/** Called when the user signs out, and before a password reset: it ends every session. */
export function markLogoutIntent(): void {
  deviceStorage.set(LOGOUT_INTENT.key, String(Date.now()))
}

export const LOGOUT_DUE_KEY = 'qc.vnext.logoutDue'

/** The user has signed out, but the backend has not heard of it: the browser's cookie still opens the session. */
export const isLogoutDue = (): boolean => deviceStorage.get(LOGOUT_DUE_KEY) === '1'

export function markLogoutDue(isDue: boolean): void {
  if (isDue) deviceStorage.set(LOGOUT_DUE_KEY, '1')
  else deviceStorage.remove(LOGOUT_DUE_KEY)
}

/** Called when the backend refuses to refresh the session, before the session is cleared. */
export function markSessionExpired(): void {
  deviceStorage.set(SESSION_EXPIRED.key, String(Date.now()))
}

const TAB_USER_KEY = 'qc.vnext.tabUser'

interface TabUser {
  readonly userId: string
  /** The marks on the device when the tab last saw its user. Their times alone would not do: clocks are set. */
  readonly signedOut: string | null
  readonly expired: string | null
}

/**
 * Told at the start and of every change who is signed in. Answers the user who has left this tab for good: by a
 * sign-out, in whichever tab and however long ago, or to another user. After an expiry nobody has left.
 */
export function noteTabUser(userId: string | null): string | null {
  const before = readTabUser()
  const signedOut = deviceStorage.get(LOGOUT_INTENT.key)
  const expired = deviceStorage.get(SESSION_EXPIRED.key)
  if (userId !== null) unfinishedStorage.setJson(TAB_USER_KEY, { userId, signedOut, expired })
  if (before === null || before.userId === userId) return null
  const hasExpiredSince = expired !== before.expired && Number(expired) > Number(signedOut)
  const hasLeft = userId !== null || (signedOut !== before.signedOut && !hasExpiredSince)
  return hasLeft ? before.userId : null
}

function readTabUser(): TabUser | null {
  const stored = unfinishedStorage.getJson(TAB_USER_KEY)
  if (!isRecord(stored) || typeof stored.userId !== 'string') return null
  const text = (value: unknown) => (typeof value === 'string' ? value : null)
  return { userId: stored.userId, signedOut: text(stored.signedOut), expired: text(stored.expired) }
}

/** Whether this tab's session has just ended by itself. Consumes the marks: the second call answers null. */
export function detectSessionExpiry(): 'expired' | null {
  const seen = tabStorage.get(SESSION_SEEN_KEY) === '1'
  const signedOut = consumeMark(LOGOUT_INTENT)
  const expired = consumeMark(SESSION_EXPIRED)
  const forgotten = tabStorage.remove(SESSION_SEEN_KEY)
  return seen && expired && !signedOut && forgotten ? 'expired' : null
}

export function isFreshMark(mark: string | null, windowMs: number): boolean {
  if (mark === null) return false
  // Anything but a number gives NaN, which is in no range.
  const age = Date.now() - Number(mark)
  return age >= 0 && age < windowMs
}

function consumeMark({ key, consumedKey }: typeof LOGOUT_INTENT): boolean {
  const mark = deviceStorage.get(key)
  const isNew = mark !== tabStorage.get(consumedKey)
  if (mark !== null) tabStorage.set(consumedKey, mark)
  return isNew && isFreshMark(mark, SESSION_MARK_WINDOW_MS)
}
