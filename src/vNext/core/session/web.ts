import type { User } from '../api/types'
import { LOGOUT_DUE_KEY } from '../flags/sessionMarks'
import { translate } from '../i18n/translate'
import { deviceStorage, type SafeStorage } from '../storage/safe'
import { createSessionHolder } from './held'
import { isUserRecord, readLegacySession } from './legacy'
import type { SessionStore } from './types'

export const WEB_SIGNED_OUT_KEY = 'qc.vnext.web.signed-out.v1'
export const WEB_SIGNED_OUT_COOKIE = '__Host-qc-signed-out'
export const AUTH_EPOCH_KEY = 'qc.vnext.web.auth-epoch.v1'
export const SESSION_CHANNEL_NAME = 'qc.vnext.session.v3'

type SessionChange =
  | { type: 'save'; accessToken: string; user: User }
  | { type: 'user'; profileSequence: number; user: User }
  | { type: 'clear' }
  | { type: 'invalidate' }

/** By then a message has come, if it comes at all. */
const NEWS_LIMIT_MS = 300

/** What one tab tells the others; `epoch` is the sender's after the change. */
export type SessionMessage = SessionChange & { sender: string; epoch: number }

/**
 * The browser's store. The refresh credential is a cookie that this code never sees; the tabs of one
 * browser stay in step through a broadcast channel, where the highest auth epoch wins.
 */
export function createWebSessionStore(storage: SafeStorage = deviceStorage): SessionStore {
  const tabId = randomTabId()
  const channel = openChannel()
  const lastSequences = new Map<string, number>()
  let profileSequence = 0
  let epoch = readAuthEpoch(storage)
  /** A page may have been closed in the middle of a sign-out. */
  const isSignOutDue = () => storage.get(LOGOUT_DUE_KEY) === '1'
  const isMarkedOut = () => isWebSignedOut(storage) || isSignOutDue()
  let signedOut = isMarkedOut()
  /** Where the device refuses the mark, its absence says nothing. */
  let isMarkKept = true

  const found = readLegacySession(storage)
  const legacy = signedOut ? null : found
  let legacyRefreshToken = legacy?.refreshToken ?? null
  const session = createSessionHolder(
    legacy?.user ? { accessToken: null, refreshToken: legacy.refreshToken, user: legacy.user } : null,
  )

  function post(change: SessionChange) {
    try {
      channel?.postMessage({ sender: tabId, epoch, ...change } satisfies SessionMessage)
    } catch {
      // The other tabs learn of the change from the backend's next answer.
    }
  }

  function dropSession() {
    legacyRefreshToken = null
    signedOut = true
    isMarkKept = writeWebSignedOut(storage, true)
    session.hold(null)
    return isMarkKept
  }

  /** A tab that cannot record its state safely makes every tab drop theirs. */
  function invalidate(): never {
    dropSession()
    post({ type: 'invalidate' })
    throw new Error(translate('无法安全同步登录状态，请关闭其他页面后重试'))
  }

  function advanceEpoch() {
    try {
      epoch = bumpAuthEpoch(storage, epoch)
    } catch {
      invalidate()
    }
  }

  function receive(data: unknown) {
    const message = readMessage(data)
    if (!message || message.sender === tabId) return
    switch (message.type) {
      case 'invalidate':
        if (message.epoch >= epoch) dropSession()
        return
      case 'user': {
        const held = session.current()
        const isNew = message.profileSequence > (lastSequences.get(message.sender) ?? 0)
        if (message.epoch !== epoch || !isNew || held?.user.id !== message.user.id) return
        lastSequences.set(message.sender, message.profileSequence)
        session.hold({ ...held, user: message.user })
        return
      }
      case 'clear':
        if (message.epoch <= epoch) return
        epoch = message.epoch
        lastSequences.clear()
        dropSession()
        return
      case 'save':
        if (message.epoch <= epoch) return
        epoch = message.epoch
        lastSequences.clear()
        legacyRefreshToken = null
        signedOut = !writeWebSignedOut(storage, false)
        session.hold(
          signedOut ? null : { accessToken: message.accessToken, refreshToken: null, user: message.user },
        )
    }
  }

  /** The marks on the device tell, too, what another tab has done: a message can be missed. */
  function lookAgain() {
    const isOut = isMarkedOut()
    const newest = readAuthEpoch(storage)
    if (session.current() && isOut && newest > epoch) {
      epoch = newest
      dropSession()
    }
    if (!session.current() && !isOut && isMarkKept) {
      signedOut = false
      // Whoever listens can restore the session now.
      session.hold(null)
    }
  }
  const lookSoon = () => setTimeout(lookAgain, NEWS_LIMIT_MS)

  channel?.addEventListener('message', event => receive(event.data))
  // In the moment of a sign-in this tab may have read marks that were old or half written, and hears nothing more.
  lookSoon()
  globalThis.addEventListener?.('storage', ({ key }) => {
    if (key === WEB_SIGNED_OUT_KEY) lookSoon()
  })
  globalThis.document?.addEventListener('visibilitychange', lookSoon)
  // Safari hears nothing for a page that it keeps for "back".
  globalThis.addEventListener?.('pageshow', ({ persisted }) => {
    if (persisted && readAuthEpoch(storage) !== epoch) location.reload()
  })

  return {
    refreshTransport: 'cookie',
    ...session.readers,
    getRefreshToken: () => legacyRefreshToken,
    getAuthEpoch: () => epoch,
    ready: () => Promise.resolve(),
    canRestore: () => !signedOut && !isSignOutDue(),
    captureUserUpdateGuard: () => session.captureGuard(epoch),
    async save({ accessToken, user }) {
      advanceEpoch()
      if (!writeWebSignedOut(storage, false)) invalidate()
      legacyRefreshToken = null
      signedOut = false
      session.hold({ accessToken, refreshToken: null, user })
      post({ type: 'save', accessToken, user })
    },
    async updateUser(user, guard) {
      const held = session.matching(user, guard, epoch)
      if (!held) return false
      session.hold({ ...held, user })
      profileSequence += 1
      post({ type: 'user', profileSequence, user })
      return true
    },
    async clear() {
      advanceEpoch()
      const recorded = dropSession()
      post({ type: 'clear' })
      if (!recorded) throw new Error(translate('无法安全记录退出状态，请关闭页面后重试'))
    },
    subscribe: session.subscribe,
  }
}

export function isWebSignedOut(storage: SafeStorage): boolean {
  return storage.get(WEB_SIGNED_OUT_KEY) === '1' || hasSignedOutCookie()
}

/** Kept twice, because a browser may refuse either; true when at least one of the two took effect. */
export function writeWebSignedOut(storage: SafeStorage, on: boolean): boolean {
  if (on) storage.set(WEB_SIGNED_OUT_KEY, '1')
  else storage.remove(WEB_SIGNED_OUT_KEY)
  const stored = (storage.get(WEB_SIGNED_OUT_KEY) === '1') === on
  writeSignedOutCookie(on)
  return hasSignedOutCookie() === on || stored
}

function writeSignedOutCookie(on: boolean) {
  const [value, maxAge] = on ? ['1', 31_536_000] : ['', 0]
  try {
    // biome-ignore lint/suspicious/noDocumentCookie: the mark must stand before the next line runs.
    document.cookie = `${WEB_SIGNED_OUT_COOKIE}=${value}; Path=/; Max-Age=${maxAge}; Secure; SameSite=Strict`
  } catch {
    // Cookies are refused here; the mark in storage decides.
  }
}

function hasSignedOutCookie(): boolean {
  try {
    return document.cookie.split(/;\s*/).includes(`${WEB_SIGNED_OUT_COOKIE}=1`)
  } catch {
    return false
  }
}

function isEpoch(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 0
}

export function readAuthEpoch(storage: SafeStorage): number {
  const text = storage.get(AUTH_EPOCH_KEY) ?? ''
  const value = /^\d+$/.test(text) ? Number(text) : 0
  return isEpoch(value) ? value : 0
}

/** Read from the device each time, so that a tab that was idle catches up. */
export function bumpAuthEpoch(storage: SafeStorage, current: number): number {
  const next = Math.max(current, readAuthEpoch(storage)) + 1
  storage.set(AUTH_EPOCH_KEY, String(next))
  if (readAuthEpoch(storage) !== next) throw new Error('auth epoch persistence mismatch')
  return next
}

function randomTabId(): string {
  return globalThis.crypto?.randomUUID?.() ?? `${Date.now()}-${Math.random()}`
}

function openChannel(): BroadcastChannel | null {
  try {
    return new BroadcastChannel(SESSION_CHANNEL_NAME)
  } catch {
    // Without the channel the tab works alone.
    return null
  }
}

/** Another tab may run another build: whatever does not read as one of today's messages is left alone. */
function readMessage(data: unknown): SessionMessage | null {
  if (typeof data !== 'object' || data === null) return null
  const { sender, epoch, type, accessToken, user, profileSequence } = data as Record<string, unknown>
  if (typeof sender !== 'string' || !isEpoch(epoch)) return null
  if (type === 'clear' || type === 'invalidate') return { sender, epoch, type }
  if (!isUserRecord(user)) return null
  if (type === 'save' && typeof accessToken === 'string') return { sender, epoch, type, accessToken, user }
  if (type === 'user' && isEpoch(profileSequence) && profileSequence >= 1) {
    return { sender, epoch, type, profileSequence, user }
  }
  return null
}
