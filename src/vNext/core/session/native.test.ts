import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { ANSWER_LIMIT_MS, createNativeSessionStore, NATIVE_SIGNED_OUT_KEY } from './native'
import { signIn, testDevice } from './testing'

/** A refused write is tried twice. */
const ONE_WRITE = 2

/** The shell's secure storage: slow, and able to fail. */
const secure = vi.hoisted(() => ({
  value: null as string | null,
  failures: 0,
  failingReads: 0,
  failure: 'errSecInteractionNotAllowed',
  isSilent: false,
  /** Lets the writes through that got no answer. */
  wakeUp: [] as (() => void)[],
}))

vi.mock('../device/nativeSse', () => ({
  loadNativeSse: async () => ({
    secureGet: async () => {
      if (secure.isSilent) await new Promise(() => {})
      if (secure.failingReads > 0) {
        secure.failingReads -= 1
        throw new Error(secure.failure)
      }
      return { value: secure.value }
    },
    secureSet: async ({ value }: { value: string }) => {
      await new Promise<void>(resolve => {
        if (secure.isSilent) secure.wakeUp.push(resolve)
        else setTimeout(resolve, 1)
      })
      if (secure.failures > 0) {
        secure.failures -= 1
        throw new Error(secure.failure)
      }
      secure.value = value
    },
    secureRemove: async () => {},
  }),
}))

let device: ReturnType<typeof testDevice>
beforeEach(() => {
  device = testDevice()
  Object.assign(secure, { value: null, failures: 0, failingReads: 0, isSilent: false, wakeUp: [] })
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})
afterEach(() => {
  vi.useRealTimers()
})

const restart = async () => {
  const store = createNativeSessionStore(device)
  await store.ready()
  return store
}
const kept = () => JSON.parse(secure.value ?? '{}').kind

describe('native session store', () => {
  it('shows a sign-in once it is safely written, and brings it back after a restart', async () => {
    const store = await restart()
    const saving = store.save(signIn('ann'))
    expect(store.getAccessToken()).toBeNull()
    await saving
    expect(store.getAccessToken()).toBe('access-ann')

    const next = await restart()
    expect([next.getUser()?.id, next.getAccessToken(), next.canRestore()]).toEqual(['ann', null, true])
  })

  it('lets the latest call win', async () => {
    const store = await restart()
    const seen: (string | null)[] = []
    store.subscribe(() => seen.push(store.getUser()?.id ?? null))
    await Promise.all([store.save(signIn('ann')), store.clear()])
    expect([seen, kept()]).toEqual([[null], 'signed-out'])

    await Promise.all([store.clear(), store.save(signIn('ann')), store.save(signIn('bob'))])
    expect(store.getUser()?.id).toBe('bob')
    expect((await restart()).getUser()?.id).toBe('bob')
  })

  it('keeps the session of a later sign-in when an earlier one fails', async () => {
    const store = await restart()
    secure.failures = ONE_WRITE
    const results = await Promise.allSettled([store.save(signIn('ann')), store.save(signIn('bob'))])
    expect(results.map(result => result.status)).toEqual(['rejected', 'fulfilled'])
    expect(store.getUser()?.id).toBe('bob')
    expect((await restart()).getUser()?.id).toBe('bob')
  })

  it('signs out when a sign-in cannot be written, and says why', async () => {
    const store = await restart()
    await store.save(signIn('ann'))
    secure.failures = 2 * ONE_WRITE
    await expect(store.save(signIn('ann'))).rejects.toThrow(
      '本机安全存储不可用，登录状态没能保存；请重启 App 后再试',
    )
    expect([store.getUser(), store.canRestore()]).toEqual([null, false])
    // The secure storage still holds the old session: the marker must hold it back.
    expect([kept(), device.items.get(NATIVE_SIGNED_OUT_KEY)]).toEqual(['session', '1'])
    expect((await restart()).getUser()).toBeNull()
    expect([kept(), device.items.has(NATIVE_SIGNED_OUT_KEY)]).toEqual(['signed-out', false])
  })

  it('never brings back a session whose sign-out failed', async () => {
    const store = await restart()
    await store.save(signIn('ann'))
    secure.failures = ONE_WRITE
    await expect(store.clear()).rejects.toThrow(secure.failure)
    expect((await restart()).getUser()).toBeNull()

    await store.save(signIn('ann'))
    secure.failures = ONE_WRITE
    device.refusesWrites = true
    await expect(store.clear()).rejects.toThrow('无法安全记录原生退出状态')
    expect(store.getUser()).toBeNull()
  })

  it('tries what was refused once more before it gives the sign-in up', async () => {
    const store = await restart()
    secure.failures = 1
    await store.save(signIn('ann'))
    secure.failingReads = 1
    await store.save(signIn('ann'))
    secure.failingReads = 1
    expect((await restart()).getUser()?.id).toBe('ann')
    secure.failingReads = 2
    expect([(await restart()).getUser(), kept()]).toEqual([null, 'signed-out'])
  })

  describe('when the storage gives no answer', () => {
    /** What becomes of a call while the storage is silent. */
    const inSilence = async <Result>(call: () => Promise<Result>) => {
      vi.useFakeTimers()
      secure.isSilent = true
      const outcome = Promise.allSettled([call()])
      await vi.advanceTimersByTimeAsync(ANSWER_LIMIT_MS)
      vi.useRealTimers()
      secure.isSilent = false
      return (await outcome)[0]
    }

    it('a sign-in fails like a refused one, and the next can begin', async () => {
      const store = await restart()
      const { reason } = (await inSilence(() => store.save(signIn('ann')))) as PromiseRejectedResult
      expect(reason.message).toBe('本机安全存储不可用，登录状态没能保存；请重启 App 后再试')
      expect((await restart()).getUser()).toBeNull()
      await store.save(signIn('bob'))
      expect((await restart()).getUser()?.id).toBe('bob')
    })

    it('a start finds nobody, and the next one the session', async () => {
      await (await restart()).save(signIn('ann'))
      expect(await inSilence(restart)).toMatchObject({ status: 'fulfilled' })
      expect((await restart()).getUser()?.id).toBe('ann')
    })

    it('a renewal or a new profile costs no sign-in, nor do they undo a later sign-out', async () => {
      const store = await restart()
      await store.save(signIn('ann'))
      expect(await inSilence(() => store.save(signIn('ann')))).toMatchObject({ status: 'fulfilled' })
      const guard = store.captureUserUpdateGuard()
      const user = { ...signIn('ann').user, displayName: '安' }
      await inSilence(async () => guard && store.updateUser(user, guard))
      expect(store.getUser()).toEqual(user)

      await store.clear()
      for (const wake of secure.wakeUp) wake()
      await vi.waitFor(() => expect(kept()).toBe('session'))
      expect((await restart()).getUser()).toBeNull()
    })

    it('a sign-out stands', async () => {
      const store = await restart()
      await store.save(signIn('ann'))
      expect((await inSilence(store.clear)).status).toBe('rejected')
      expect((await restart()).getUser()).toBeNull()
    })
  })

  it('asks for a new sign-in when the stored session cannot be read', async () => {
    secure.value = '{}'
    const store = await restart()
    expect([store.getUser(), kept()]).toEqual([null, 'signed-out'])
    expect(console.warn).toHaveBeenCalledWith('安全会话不可用，已要求重新登录')
  })

  it('moves an old session over only into an empty secure storage', async () => {
    const legacy = ({ refreshToken, user } = signIn('old')) => JSON.stringify({ refreshToken, user })
    device.items.set('qc.vnext.session.v1', legacy())
    expect((await restart()).getUser()?.id).toBe('old')
    expect([kept(), device.items.size]).toEqual(['session', 0])

    device.items.set('qc.vnext.session.v1', legacy(signIn('older')))
    expect((await restart()).getUser()?.id).toBe('old')
  })

  it('updates the profile of the session it belongs to', async () => {
    const store = await restart()
    await store.save(signIn('ann'))
    const { user } = signIn('ann')
    const guard = store.captureUserUpdateGuard()
    if (!guard) throw new Error('no session is held')
    expect(await store.updateUser({ ...user, displayName: '安' }, guard)).toBe(true)
    expect(await store.updateUser(user, guard)).toBe(false)
    expect((await restart()).getUser()?.displayName).toBe('安')
    expect(store.getAccessToken()).toBe('access-ann')
  })
})
