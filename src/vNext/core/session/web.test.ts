import { beforeEach, describe, expect, it, vi } from 'vitest'
import { signIn, testDevice } from './testing'
import type { SessionStore } from './types'
import { AUTH_EPOCH_KEY, createWebSessionStore, SESSION_CHANNEL_NAME, WEB_SIGNED_OUT_KEY } from './web'

let device: ReturnType<typeof testDevice>
beforeEach(() => {
  device = testDevice()
})

const userId = (store: SessionStore) => store.getUser()?.id ?? null
/**
 * User and guard are taken in the same moment, so the update passes unless no session is held;
 * that case answers false.
 */
const rename = async (store: SessionStore, displayName: string) => {
  const [user, guard] = [store.getUser(), store.captureUserUpdateGuard()]
  return user && guard ? store.updateUser({ ...user, displayName }, guard) : false
}

describe('web session store', () => {
  it('carries sign-in, profile and sign-out to the other tab', async () => {
    const [here, there] = [createWebSessionStore(device), createWebSessionStore(device)]
    await here.save(signIn('ann'))
    await vi.waitFor(() => expect(there.getAccessToken()).toBe('access-ann'))
    expect(there.getAuthEpoch()).toBe(here.getAuthEpoch())

    // The other tab took over epoch 1 with the sign-in, so its profile message carries the epoch
    // this tab is at; with any other it would be ignored.
    expect(await rename(there, '安')).toBe(true)
    await vi.waitFor(() => expect(here.getUser()?.displayName).toBe('安'))

    // The sign-out moves the epoch from 1 to 2, which is what lets it win in the first tab. The
    // third store below has heard no message and learns of it from the mark on the device.
    await there.clear()
    await vi.waitFor(() => expect(userId(here)).toBeNull())
    expect([here.canRestore(), createWebSessionStore(device).canRestore()]).toEqual([false, false])
  })

  it('refuses a profile asked for before a refresh or another update', async () => {
    const store = createWebSessionStore(device)
    const { user } = signIn('ann')
    await store.save(signIn('ann'))
    const early = store.captureUserUpdateGuard()
    if (!early) throw new Error('no session is held')
    // The rename leaves the epoch alone and raises the revision, so `early` fails by its revision;
    // the second save further down moves the epoch as well.
    await rename(store, '安')
    expect(await store.updateUser(user, early)).toBe(false)
    const beforeRefresh = store.captureUserUpdateGuard()
    await store.save(signIn('ann'))
    // Without a guard this expression would be null rather than false, so a missing session cannot
    // pass for a refusal.
    expect(beforeRefresh && (await store.updateUser(user, beforeRefresh))).toBe(false)
  })

  describe('messages of other tabs', () => {
    const { user } = signIn('ann')
    const stranger = { ...user, id: 'bob' }
    // Both start from a session of "ann" at epoch 1.
    it.each([
      ['an equal epoch cannot sign in', { type: 'save', epoch: 1, accessToken: 'x', user: stranger }, 'ann'],
      ['a higher one can', { type: 'save', epoch: 2, accessToken: 'x', user: stranger }, 'bob'],
      ['an equal epoch cannot sign out', { type: 'clear', epoch: 1 }, 'ann'],
      ['a higher one can', { type: 'clear', epoch: 2 }, null],
      ['an equal epoch can invalidate', { type: 'invalidate', epoch: 1 }, null],
      ['a lower one cannot', { type: 'invalidate', epoch: 0 }, 'ann'],
      ['a sign-in without a user is not understood', { type: 'save', epoch: 9, accessToken: 'x' }, 'ann'],
      ['nor is an epoch that is no number', { type: 'clear', epoch: '9' }, 'ann'],
    ])('%s', async (_, message, expected) => {
      const store = createWebSessionStore(device)
      await store.save(signIn('ann'))
      const other = new BroadcastChannel(SESSION_CHANNEL_NAME)
      other.postMessage({ sender: 'other', ...message })
      // Delivered in order: once this harmless one has arrived, the first has been dealt with.
      const epoch = store.getAuthEpoch()
      // The id is read before the first message can be delivered, so it is still "ann". If that
      // message ends or replaces the session, the marker no longer fits and is ignored; the wait
      // below therefore accepts either outcome.
      const marker = { ...user, id: userId(store) ?? '', displayName: 'marker' }
      other.postMessage({ sender: 'marker', type: 'user', epoch, profileSequence: 1, user: marker })
      await vi.waitFor(() =>
        expect(store.getUser()?.displayName === 'marker' || userId(store) !== 'ann').toBe(true),
      )
      expect(userId(store)).toBe(expected)
      other.close()
    })
  })

  it('drops the session everywhere when the device cannot record a change', async () => {
    const [here, there] = [createWebSessionStore(device), createWebSessionStore(device)]
    await here.save(signIn('ann'))
    await vi.waitFor(() => expect(userId(there)).toBe('ann'))
    // `bumpAuthEpoch` now writes 2 but reads back 1 and throws, so the save turns into an
    // invalidation. That message still carries epoch 1, equal to the other tab's, which is enough
    // for an invalidation but not for a sign-out.
    device.refusesWrites = true
    await expect(here.save(signIn('ann'))).rejects.toThrow('无法安全同步登录状态，请关闭其他页面后重试')
    expect([userId(here), here.canRestore()]).toEqual([null, false])
    await vi.waitFor(() => expect(userId(there)).toBeNull())
  })

  it('begins anew when the page comes back from behind another one and has missed a change', async () => {
    const page = new EventTarget()
    vi.stubGlobal('addEventListener', page.addEventListener.bind(page))
    const reload = vi.fn()
    vi.stubGlobal('location', { reload })
    const store = createWebSessionStore(device)
    await store.save(signIn('ann'))
    const comeBack = () => page.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }))
    // The device and the store both stand at epoch 1 here, so there is nothing to catch up on.
    comeBack()
    expect(reload).not.toHaveBeenCalled()
    device.items.set(AUTH_EPOCH_KEY, '2')
    comeBack()
    expect(reload).toHaveBeenCalledOnce()
    vi.unstubAllGlobals()
  })

  it('learns from the marks on the device what it has not heard', async () => {
    const page = new EventTarget()
    vi.stubGlobal('addEventListener', page.addEventListener.bind(page))
    const mark = (epoch: string, isOut: boolean) => {
      device.items.set(AUTH_EPOCH_KEY, epoch)
      if (isOut) device.items.set(WEB_SIGNED_OUT_KEY, '1')
      else device.items.delete(WEB_SIGNED_OUT_KEY)
      page.dispatchEvent(Object.assign(new Event('storage'), { key: WEB_SIGNED_OUT_KEY }))
    }
    // The store starts signed out at epoch 5. No event follows the removal of the mark below; the
    // look that each store schedules at its creation, 300 ms later, has to find it.
    device.items.set(AUTH_EPOCH_KEY, '5').set(WEB_SIGNED_OUT_KEY, '1')
    const store = createWebSessionStore(device)
    const restore = vi.fn(() => store.canRestore())
    store.subscribe(restore)
    // The other tab was about to sign in: its epoch stood already, and nothing more is heard of it.
    device.items.delete(WEB_SIGNED_OUT_KEY)
    await vi.waitFor(() => expect(restore).toHaveReturnedWith(true))

    await store.save(signIn('ann'))
    // The save took epoch 6. A mark counts against a held session only with a newer epoch, hence
    // 7.
    mark('7', true)
    await vi.waitFor(() => expect([userId(store), store.canRestore()]).toEqual([null, false]))

    // Without a mark of its own this sign-out has no end that could be seen.
    await store.save(signIn('ann'))
    device.refusesWrites = true
    // The sign-out cannot store its mark, so the store remembers that a missing mark proves
    // nothing. Otherwise the next look would take the absence for a new sign-in.
    await expect(store.clear()).rejects.toThrow()
    mark('8', false)
    // Longer than the 300 ms before a look, since an unchanged answer gives nothing to wait for.
    await new Promise(resolve => setTimeout(resolve, 400))
    expect(store.canRestore()).toBe(false)
    vi.unstubAllGlobals()
  })

  it('takes over a session that an old version kept, unless the user has signed out', async () => {
    const { refreshToken, user } = signIn('ann')
    const legacy = JSON.stringify({ refreshToken, user })
    device.items.set('qc.vnext.session.v1', legacy)
    const store = createWebSessionStore(device)
    expect([userId(store), store.getAccessToken(), store.getRefreshToken()]).toEqual([
      'ann',
      null,
      refreshToken,
    ])
    expect(device.items.has('qc.vnext.session.v1')).toBe(false)
    await store.save(signIn('ann'))
    // After a real sign-in the cookie carries the credential, so the inherited token must be gone.
    expect(store.getRefreshToken()).toBeNull()

    // The old entry is read, and thereby removed, before the signed-out mark decides whether to
    // use it.
    device.items.set('qc.vnext.session.v1', legacy).set(WEB_SIGNED_OUT_KEY, '1')
    expect(userId(createWebSessionStore(device))).toBeNull()
    expect(device.items.has('qc.vnext.session.v1')).toBe(false)
  })

  it('goes on from the highest epoch that any tab has stored', async () => {
    const store = createWebSessionStore(device)
    // Set after the store has read epoch 0, as if another tab had moved on: max(0, 41) + 1 gives
    // 42.
    device.items.set(AUTH_EPOCH_KEY, '41')
    await store.save(signIn('ann'))
    expect([store.getAuthEpoch(), device.items.get(AUTH_EPOCH_KEY)]).toEqual([42, '42'])
  })
})
