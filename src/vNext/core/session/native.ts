import type { AuthResult, User } from '../api/types'
import { loadNativeSse, type NativeSsePlugin } from '../device/nativeSse'
import { markSessionExpired } from '../flags/sessionMarks'
import { waitAtMost } from '../http/timeLimit'
import { translate } from '../i18n/translate'
import { createPromiseQueue } from '../promiseQueue'
import { deviceStorage, type SafeStorage } from '../storage/safe'
import { createSessionHolder } from './held'
import { isRefreshToken, isUserRecord, readLegacySession } from './legacy'
import type { HeldSession, SessionStore } from './types'

export const NATIVE_SIGNED_OUT_KEY = 'qc.vnext.native.signed-out.v1'

/** The one value in the shell's secure storage. */
export type SecureSessionRecord =
  { kind: 'session'; refreshToken: string; user: User } | { kind: 'signed-out' }

type NativeSecureStore = Pick<NativeSsePlugin, 'secureGet' | 'secureSet' | 'secureRemove'>

const SIGNED_OUT: SecureSessionRecord = { kind: 'signed-out' }

const SECOND_ATTEMPT_DELAY_MS = 300
/** Signing in or out waits so long, and so does the next call. A phone's first key may take seconds. */
export const ANSWER_LIMIT_MS = 10_000
/** The bridge's library is a file: a slow phone may need a while for it. */
const LOADING_LIMIT_MS = 15_000

/** How the platforms name their secure storage in an error. */
const SECURE_STORAGE_FAILURE = /secure storage|keystore|keychain|secitem|errsec/i

/**
 * The phone shell's store: refresh token and user survive a restart in the shell's secure storage, the
 * access token lives in memory. A marker on the device holds back every sign-out that the secure storage
 * has not confirmed, so that a failed write can never bring an old session back.
 */
export function createNativeSessionStore(storage: SafeStorage = deviceStorage): SessionStore {
  const session = createSessionHolder(null)
  const inOrder = createPromiseQueue()
  let epoch = 0
  /** Raised by every call that writes; a call that no longer finds its own number has been overtaken. */
  let latestWrite = 0
  let pending: HeldSession | null = null
  let restorable = true
  let restoring: Promise<void> | null = null
  /** A write that got no answer may still be done, over a later sign-out: then the marker stays until the next start. */
  let isUnsettled = false

  const write = (record: SecureSessionRecord) =>
    inOrder(() => writeNativeSessionRecord(record)).catch(error => {
      isUnsettled ||= error instanceof SilentStorageError
      throw error
    })

  async function restore() {
    // Without the bridge's code nothing is known about the session, so nothing may be thrown away.
    await loadBridge()
    const legacy = readLegacySession(storage)
    if (readNativeSignedOut(storage)) {
      await finishEarlierSignOut()
      return
    }
    try {
      pending = await readStoredSession(legacy)
    } catch (error) {
      // Silence says nothing about the session: the next start may find it.
      if (!(error instanceof SilentStorageError)) await discardUnreadableSession()
      console.warn('安全会话不可用，已要求重新登录')
    }
    if (pending) session.hold(pending)
  }

  async function finishEarlierSignOut() {
    try {
      await write(SIGNED_OUT)
      writeNativeSignedOut(storage, false)
    } catch {
      restorable = false
      console.warn('退出状态暂不能写入安全存储；旧墓碑将继续阻止恢复')
    }
  }

  async function readStoredSession(
    legacy: ReturnType<typeof readLegacySession>,
  ): Promise<HeldSession | null> {
    const { secureGet } = await getNativeSecureStore()
    const { value } = await twiceIfRefused(secureGet)
    if (value) {
      const record = parseSecureRecord(value)
      return record.kind === 'session' ? withoutAccessToken(record) : null
    }
    if (!legacy?.user) return null
    const record = { kind: 'session', refreshToken: legacy.refreshToken, user: legacy.user } as const
    await write(record)
    return withoutAccessToken(record)
  }

  async function discardUnreadableSession() {
    restorable = false
    const marked = writeNativeSignedOut(storage, true)
    try {
      await write(SIGNED_OUT)
      restorable = true
      writeNativeSignedOut(storage, false)
    } catch {
      if (!marked) console.warn('安全会话与退出墓碑均不可用')
    }
  }

  /** Drops the session after the failed write number `own`, and fails with what the user can act on. */
  async function failNativeWrite(error: unknown, own: number): Promise<never> {
    let recorded = writeNativeSignedOut(storage, true)
    // Nobody has signed out: the sign-in page has to say why it is there.
    if (session.current()) markSessionExpired()
    restorable = false
    pending = null
    session.hold(null)
    await inOrder(async () => {
      // A storage that stays silent would only keep the user waiting again.
      if (latestWrite !== own || (isUnsettled && recorded)) return
      await writeNativeSessionRecord(SIGNED_OUT)
      recorded = true
      if (latestWrite !== own) return
      restorable = true
      writeNativeSignedOut(storage, false)
    }).catch(() => {
      // The marker, where it stands, goes on blocking the old session.
    })
    if (!recorded) throw new Error(translate('无法确认原生会话写入状态，已清空当前会话'))
    if (SECURE_STORAGE_FAILURE.test(error instanceof Error ? error.message : String(error))) {
      throw new Error(translate('本机安全存储不可用，登录状态没能保存；请重启 App 后再试'))
    }
    throw error
  }

  async function keep({ refreshToken, user }: HeldSession, own: number) {
    try {
      await write({ kind: 'session', refreshToken: refreshToken ?? '', user })
    } catch (error) {
      // Silence is no refusal: whoever is signed in stays so, and the next renewal writes again.
      const staysSignedIn = error instanceof SilentStorageError && session.current()?.user.id === user.id
      if (!staysSignedIn) await failNativeWrite(error, own)
    }
    restorable = true
  }

  async function save({ accessToken, refreshToken, user }: AuthResult) {
    if (!refreshToken) throw new Error(translate('原生登录响应缺少 refresh token'))
    epoch += 1
    latestWrite += 1
    const own = latestWrite
    const next: HeldSession = { accessToken, refreshToken, user }
    pending = next
    await keep(next, own)
    if (latestWrite !== own) return
    writeNativeSignedOut(storage, false)
    // An earlier write that failed meanwhile has dropped it.
    pending = next
    session.hold(next)
  }

  return {
    refreshTransport: 'token',
    ...session.readers,
    getAuthEpoch: () => epoch,
    ready() {
      restoring ??= restore().catch(error => {
        restoring = null
        throw error
      })
      return restoring
    },
    canRestore: () => restorable && Boolean(session.current()?.refreshToken),
    captureUserUpdateGuard: () => session.captureGuard(epoch),
    save,
    async updateUser(user, guard) {
      const held = session.matching(user, guard, epoch)
      if (!held || !pending?.refreshToken || pending.user.id !== user.id) return false
      latestWrite += 1
      const own = latestWrite
      const next: HeldSession = { ...pending, user }
      pending = next
      await keep(next, own)
      // Overtaken by a later call, or dropped with an earlier one that failed.
      if (pending !== next) return false
      session.hold(next)
      return true
    },
    async clear() {
      epoch += 1
      latestWrite += 1
      const marked = writeNativeSignedOut(storage, true)
      pending = null
      session.hold(null)
      try {
        await write(SIGNED_OUT)
      } catch (error) {
        restorable = false
        throw marked ? error : new Error(translate('无法安全记录原生退出状态'))
      }
      restorable = true
      if (isUnsettled || !writeNativeSignedOut(storage, false)) console.warn('旧原生退出墓碑暂未清除')
    },
    subscribe: session.subscribe,
  }
}

const withoutAccessToken = ({ refreshToken, user }: { refreshToken: string; user: User }): HeldSession => ({
  accessToken: null,
  refreshToken,
  user,
})

const loadBridge = () => answerOf(loadNativeSse(), LOADING_LIMIT_MS)

export async function getNativeSecureStore(): Promise<NativeSecureStore> {
  const { secureGet, secureSet, secureRemove } = await loadBridge()
  if (!secureGet || !secureSet || !secureRemove) throw new Error(translate('原生安全存储不可用'))
  return { secureGet, secureSet, secureRemove }
}

export async function writeNativeSessionRecord(record: SecureSessionRecord): Promise<void> {
  const secure = await getNativeSecureStore()
  const text = JSON.stringify(record)
  await twiceIfRefused(async () => {
    await secure.secureSet({ value: text })
    if ((await secure.secureGet()).value !== text) throw new Error(translate('原生安全存储回读不一致'))
  })
}

/** A phone that has just been unlocked may refuse the first time: that alone must not cost the sign-in. */
async function twiceIfRefused<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  return answerOf(ask()).catch(async error => {
    if (error instanceof SilentStorageError) throw error
    await new Promise(resolve => setTimeout(resolve, SECOND_ATTEMPT_DELAY_MS))
    return answerOf(ask())
  })
}

/** Neither done nor refused: what was asked may still happen. */
class SilentStorageError extends Error {}

function answerOf<Answer>(answer: Promise<Answer>, limitMs = ANSWER_LIMIT_MS): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const patience = waitAtMost(limitMs, () => {
      reject(new SilentStorageError('The secure storage gives no answer'))
    })
    answer.then(resolve, reject).finally(patience.end)
  })
}

export function parseSecureRecord(text: string): SecureSessionRecord {
  const record: unknown = JSON.parse(text)
  if (typeof record === 'object' && record !== null && 'kind' in record) {
    if (record.kind === 'signed-out') return SIGNED_OUT
    const { refreshToken, user } = record as Record<string, unknown>
    if (record.kind === 'session' && isRefreshToken(refreshToken) && isUserRecord(user)) {
      return { kind: 'session', refreshToken, user }
    }
  }
  throw new Error('invalid secure session record')
}

export function readNativeSignedOut(storage: SafeStorage): boolean {
  return storage.get(NATIVE_SIGNED_OUT_KEY) === '1'
}

/** False when the mark did not stick. */
export function writeNativeSignedOut(storage: SafeStorage, on: boolean): boolean {
  const written = on ? storage.set(NATIVE_SIGNED_OUT_KEY, '1') : storage.remove(NATIVE_SIGNED_OUT_KEY)
  return written && readNativeSignedOut(storage) === on
}
