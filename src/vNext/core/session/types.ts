import type { AuthResult, User } from '../api/types'

/** How the refresh credential travels: a cookie the browser keeps, or a token in the request body. */
export type RefreshTransport = 'cookie' | 'token'

export interface HeldSession {
  /** Never stored on the device. */
  readonly accessToken: string | null
  readonly refreshToken: string | null
  readonly user: User
}

/**
 * Taken before asking the backend for a fresh profile and handed back with the answer, so that a late
 * answer cannot overwrite a newer session.
 */
export interface UserUpdateGuard {
  readonly userId: string
  readonly revision: number
  readonly epoch: number
}

export interface SessionStore {
  readonly refreshTransport: RefreshTransport
  getAccessToken(): string | null
  getRefreshToken(): string | null
  getUser(): User | null
  /** Raised by 1 on every change of the held session, in this tab. */
  getRevision(): number
  /** Moves on at every sign-in, saved refresh and sign-out, never on a profile update. */
  getAuthEpoch(): number
  /** The first call restores what the device keeps; every call settles once that is done. */
  ready(): Promise<void>
  /** Whether a restore through `auth.me` is worth trying at start. */
  canRestore(): boolean
  captureUserUpdateGuard(): UserUpdateGuard | null
  save(result: AuthResult): Promise<void>
  /** Replaces the user while the guard still matches; answers false, and changes nothing, otherwise. */
  updateUser(user: User, guard: UserUpdateGuard): Promise<boolean>
  clear(): Promise<void>
  /**
   * Calls the listener after every change of the held session, and when there may be one to restore; answers the way to
   * unsubscribe.
   */
  subscribe(listener: () => void): () => void
}
