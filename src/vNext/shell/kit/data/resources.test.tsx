// @vitest-environment jsdom
import { act, type ReactNode, StrictMode } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import type { User } from '../../../core/api/types'
import { SessionContext } from '../../../core/contexts'
import { API_ERROR_CODES, createApiError } from '../../../core/errors'
import { createMemorySessionStore } from '../../../core/session/memory'
import { pageCacheKey } from '../../../core/storage/keys'
import { readAgainInDoubt } from './doubt'
import { readPageCache, writePageCache } from './pageCache'
import { type AsyncResourceState, useAsyncResource } from './useAsyncResource'
import { type CachedResourceState, useCachedResource } from './useCachedResource'
import { useRunGuard } from './useRunGuard'
import { useTakeOnce } from './useTakeOnce'

// React looks for this flag before it accepts `act`; without it updates would bring warnings that
// the environment is not set up for it.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

let root: Root
/**
 * The async form of `act` also lets effects and settled promises run, so that what follows `await
 * show` sees the screen after them.
 */
const show = (node: ReactNode) => act(async () => root.render(node))

// The page cache lives in `localStorage`: a copy left by an earlier test would let the next screen
// open as ready instead of loading.
beforeEach(() => {
  localStorage.clear()
  root = createRoot(document.createElement('div'))
})
afterEach(() => act(async () => root.unmount()))

interface HeldCall<T> {
  readonly resolve: (data: T) => void
  readonly reject: (error: unknown) => void
}

/** A loader whose answers the test gives, call by call. */
function heldLoader<T>() {
  // In the order in which they were made, so that a test can answer call 1 before call 0 and see
  // what a late answer does.
  const calls: HeldCall<T>[] = []
  const load = vi.fn(() => new Promise<T>((resolve, reject) => calls.push({ resolve, reject })))
  const settle = (index: number, how: (call: HeldCall<T>) => void) =>
    act(async () => {
      const call = calls[index]
      // A test that counts on a load which did not happen fails here by its number, not later by a
      // puzzling state.
      if (!call) throw new Error(`call ${index} was never made`)
      how(call)
    })
  return {
    load,
    answer: (index: number, data: T) => settle(index, call => call.resolve(data)),
    fail: (index: number, error: unknown = new Error('断网')) => settle(index, call => call.reject(error)),
  }
}

/**
 * Handed out of the component at each drawing, so that a test can read the state and call its
 * `reload`.
 */
let asyncState: AsyncResourceState<string> | undefined

function AsyncScreen({ load, id, keep }: { load: () => Promise<string>; id: number; keep?: boolean }) {
  asyncState = useAsyncResource(load, [id], { keepDataOnError: keep ?? false })
  return null
}

describe('useAsyncResource', () => {
  const last = () => asyncState

  // Call 1 belongs to id 2 and is answered first. The answer of call 0 comes after it, for an id
  // that is no longer shown, and must not replace 'two'.
  it('shows the latest run alone, and keeps the data while it loads', async () => {
    const { load, answer } = heldLoader<string>()
    await show(<AsyncScreen load={load} id={1} />)
    await show(<AsyncScreen load={load} id={2} />)
    await answer(1, 'two')
    await answer(0, 'one')
    expect(last()).toMatchObject({ status: 'ready', data: 'two' })

    // Drawn again with the same id, the hook must give the very same object and load nothing. The
    // three calls counted below are those of id 1, of id 2 and of `reload`.
    const before = last()
    await show(<AsyncScreen load={load} id={2} />)
    expect(last()).toBe(before)

    await act(async () => last()?.reload())
    expect(last()).toMatchObject({ status: 'loading', data: 'two' })
    expect(load).toHaveBeenCalledTimes(3)
  })

  const forbidden = createApiError({ code: API_ERROR_CODES.FORBIDDEN, message: '无权' })
  // A row gives `keep`, the error of the reload and the data expected afterwards. The last one
  // shows that a forbidden answer outweighs `keep`.
  it.each([
    ['keeps its data when asked to', true, new Error('断网'), 'old'],
    ['drops its data otherwise', false, new Error('断网'), undefined],
    ['never keeps what is forbidden', true, forbidden, undefined],
  ])('a failed reload %s', async (_name, keep, error, data) => {
    const { load, answer, fail } = heldLoader<string>()
    await show(<AsyncScreen load={load} id={1} keep={keep} />)
    await answer(0, 'old')
    await act(async () => last()?.reload())
    await fail(1, error)
    expect(last()?.status).toBe('error')
    expect(last()?.error).toBe(error)
    expect(last()?.data).toBe(data)
  })

  it('is read again after a lost answer, behind what is shown, and once more when the line is back', async () => {
    vi.useFakeTimers()
    // Registered at once, so that the real timers come back also where an expectation fails.
    onTestFinished(() => void vi.useRealTimers())
    const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
    const { load, answer, fail } = heldLoader<string>()
    await show(<AsyncScreen load={load} id={1} />)
    await answer(0, 'old')
    // This makes call 1. Its failure stays behind the screen: the status remains ready and no
    // error takes the place of 'old'.
    await act(async () => readAgainInDoubt())
    await fail(1)
    expect(last()).toMatchObject({ status: 'ready', data: 'old' })

    // While the browser says it is offline, a whole minute brings no third call; time alone does
    // not start one.
    await act(async () => vi.advanceTimersByTime(60_000))
    expect(load).toHaveBeenCalledTimes(2)
    online.mockRestore()
    // The event and the second doubt make calls 2 and 3. The newer one is answered first, so
    // 'late' from call 2 must change nothing.
    await act(async () => dispatchEvent(new Event('online')))
    await act(async () => readAgainInDoubt())
    await answer(3, 'new')
    await answer(2, 'late')
    expect(last()).toMatchObject({ status: 'ready', data: 'new' })

    // Even a reading behind the screen may take the data away, if the answer is that it is
    // forbidden.
    await act(async () => readAgainInDoubt())
    await fail(4, forbidden)
    expect(last()).toMatchObject({ status: 'error', error: forbidden })
    expect(last()?.data).toBeUndefined()
  })
})

/** Every state that a screen was drawn with, by the screen's name. */
let states: Record<string, CachedResourceState<string>[]>

interface ScreenProps {
  readonly load: () => Promise<string>
  readonly name?: string
  readonly cacheKey?: string | null
  readonly enabled?: boolean
  readonly filter?: string
}

function Screen({ load, name = 'a', cacheKey = 'wallet', enabled = true, filter }: ScreenProps) {
  const state = useCachedResource(cacheKey, load, [filter], { enabled })
  // Noted while drawing, so that a state which is replaced at once is kept too. The tests that
  // look at the first frame or count the drawings rest on this.
  states[name] = [...(states[name] ?? []), state]
  return null
}

describe('useCachedResource', () => {
  const last = (name = 'a'): CachedResourceState<string> => {
    const state = states[name]?.at(-1)
    if (!state) throw new Error(`${name} was never drawn`)
    return state
  }
  beforeEach(() => {
    states = {}
  })

  const store = createMemorySessionStore()
  // Another `userId` changes the context but not the shape of the tree, so the same screen stays
  // mounted and has to get rid of the former user's data by itself.
  const signedIn = (userId: string | null, children: ReactNode) => {
    const user = userId === null ? null : ({ id: userId } as User)
    return <SessionContext value={{ user, store }}>{children}</SessionContext>
  }

  it('opens with the cached copy, refreshes it and writes the result back', async () => {
    // Written before the screen is mounted, since the very first drawing must already show it.
    writePageCache('u1', 'wallet', 'old')
    const { load, answer } = heldLoader<string>()
    await show(signedIn('u1', <Screen load={load} />))
    expect(states.a?.[0]).toMatchObject({ status: 'ready', data: 'old', stale: true, refreshing: true })

    const drawn = states.a?.length ?? 0
    await answer(0, 'new')
    expect(last()).toMatchObject({ status: 'ready', data: 'new', stale: false, refreshing: false })
    expect(readPageCache('u1', 'wallet')?.data).toBe('new')
    // Its own write comes back as an event and must not draw the screen a second time.
    expect(states.a).toHaveLength(drawn + 1)
  })

  // The two ways to load again differ in what a failure does: after `refresh` the status stays
  // ready and the error stands in `refreshError`, after `reload` the status itself becomes an
  // error.
  it('keeps the copy when a refresh fails, and says so', async () => {
    const { load, answer, fail } = heldLoader<string>()
    await show(signedIn('u1', <Screen load={load} />))
    expect(last().status).toBe('loading')
    await answer(0, 'old')

    await act(async () => last().refresh())
    expect(last()).toMatchObject({ status: 'ready', data: 'old', stale: true, refreshing: true })
    await fail(1)
    expect(last()).toMatchObject({ status: 'ready', data: 'old', refreshing: false })
    expect(last().refreshError?.message).toBe('断网')

    await act(async () => last().refresh())
    await answer(2, 'new')
    await act(async () => last().reload())
    expect(last()).toMatchObject({ status: 'loading', data: 'new' })
    await fail(3)
    expect(last().status).toBe('error')
  })

  it('never lets an older answer undo a local change', async () => {
    const { load, answer, fail } = heldLoader<string>()
    await show(signedIn('u1', <Screen load={load} />))
    // Call 0 is still open here. Each change builds on the one before, within one `act`: nothing
    // becomes '1', then '12', and the third, which gives undefined, leaves '12' as it is.
    await act(async () => {
      last().mutate(current => `${current ?? ''}1`)
      last().mutate(current => `${current}2`)
      last().mutate(() => undefined)
    })
    await answer(0, 'late')
    expect(last()).toMatchObject({ status: 'ready', data: '12', refreshing: false })
    expect(readPageCache('u1', 'wallet')?.data).toBe('12')

    await act(async () => last().refresh())
    // The change overtakes the refresh that is under way, so that its failure is no longer worth
    // telling either.
    await act(async () => last().mutate(() => 'mine'))
    await fail(1)
    expect(last()).toMatchObject({ data: 'mine', refreshError: null })
  })

  it('follows other screens and other tabs', async () => {
    const first = heldLoader<string>()
    const second = heldLoader<string>()
    const other = heldLoader<string>()
    // Screens a and b share a key and must agree. The key of c merely begins with the same word,
    // and c has to go on loading.
    await show(
      signedIn(
        'u1',
        <>
          <Screen load={first.load} name="a" />
          <Screen load={second.load} name="b" />
          <Screen load={other.load} name="c" cacheKey="wallet.more" />
        </>,
      ),
    )
    await first.answer(0, 'fresh')
    expect(last('b')).toMatchObject({ status: 'ready', data: 'fresh', stale: false })
    // The load of b began before 'fresh' arrived from a; its late answer must not reach a through
    // the shared copy.
    await second.answer(0, 'late')
    expect(last('a').data).toBe('fresh')
    expect(last('c').status).toBe('loading')

    const key = pageCacheKey('u1', 'wallet')
    // Browsers send `storage` events only to other documents, so the test writes the entry and
    // sends the event itself, as if another tab had written.
    localStorage.setItem(key, JSON.stringify({ data: 'elsewhere', savedAt: '' }))
    await act(async () => dispatchEvent(new StorageEvent('storage', { key })))
    expect([last('a').data, last('b').data]).toEqual(['elsewhere', 'elsewhere'])
  })

  it('shows a new user nothing of the old one, in no frame', async () => {
    writePageCache('u3', 'wallet', 'of u3')
    const { load, answer } = heldLoader<string>()
    await show(signedIn('u1', <Screen load={load} />))
    await answer(0, 'of u1')

    // In turn a user without a copy, one with a copy, and nobody signed in.
    for (const [userId, data] of [
      ['u2', undefined],
      ['u3', 'of u3'],
      [null, undefined],
    ] as const) {
      states = {}
      await show(signedIn(userId, <Screen load={load} />))
      // A set over all drawings: a single frame with the data of somebody else would add a second
      // member.
      expect(new Set(states.a?.map(state => state.data))).toEqual(new Set([data]))
    }
    // Call 1 was made for u2, who is gone by now. Its answer may neither be shown nor be stored
    // under u2.
    await answer(1, 'late, of u2')
    expect(last().data).toBeUndefined()
    expect(readPageCache('u2', 'wallet')).toBeNull()
  })

  it('loads nothing while disabled', async () => {
    writePageCache('u1', 'wallet', 'old')
    const { load } = heldLoader<string>()
    await show(signedIn('u1', <Screen load={load} enabled={false} />))
    expect(last()).toMatchObject({ status: 'ready', data: 'old', stale: true, refreshing: false })
    expect(load).not.toHaveBeenCalled()
    await show(signedIn('u1', <Screen load={load} />))
    expect(last().refreshing).toBe(true)
    // Switched off while the call is still open: `refreshing` must end without waiting for an
    // answer.
    await show(signedIn('u1', <Screen load={load} enabled={false} />))
    expect(last().refreshing).toBe(false)
  })

  // Another filter starts a new load, and 'x' stays in sight until 'y' is there. The empty
  // `localStorage` at the end shows that nothing was cached on the way.
  it('without a key is a plain loader that keeps its data while it loads', async () => {
    const { load, answer } = heldLoader<string>()
    await show(signedIn('u1', <Screen load={load} cacheKey={null} filter="x" />))
    await answer(0, 'x')
    await show(signedIn('u1', <Screen load={load} cacheKey={null} filter="y" />))
    expect(last()).toMatchObject({ status: 'loading', data: 'x' })
    await answer(1, 'y')
    expect(last()).toMatchObject({ status: 'ready', data: 'y' })
    expect(localStorage.length).toBe(0)
  })
})

let taken: string | null | undefined

function TakingScreen({ take }: { take: () => string | null }) {
  taken = useTakeOnce(take)
  return null
}

it('useTakeOnce keeps a hand-off through strict double mounting', async () => {
  // Gives 'c1' once and null from then on, like a hand-off that is gone when taken. Strict mode
  // runs parts of a mount twice in development; a second taking would put null in place of 'c1'.
  const take = vi.fn().mockReturnValueOnce('c1').mockReturnValue(null)
  await show(
    <StrictMode>
      <TakingScreen take={take} />
    </StrictMode>,
  )
  expect(taken).toBe('c1')
  expect(take).toHaveBeenCalledTimes(1)
})

/**
 * Starts a run and answers a function that says whether this run still counts.
 */
let startRun: () => () => boolean

function RunningScreen({ subject }: { subject: string }) {
  startRun = useRunGuard(subject)
  return null
}

// Strict mode also cleans up effects and runs them again right after mounting. A guard that took
// this for the end of the screen would fail at `second()`, which must be true.
it('useRunGuard ends a run at a newer one, a new subject and the end of the screen', async () => {
  const draw = (subject: string) =>
    show(
      <StrictMode>
        <RunningScreen subject={subject} />
      </StrictMode>,
    )
  await draw('c1')
  const first = startRun()
  const second = startRun()
  expect([first(), second()]).toEqual([false, true])
  // The new subject alone ends the second run, before any other has been started.
  await draw('c2')
  expect(second()).toBe(false)
  const third = startRun()
  expect(third()).toBe(true)
  await show(null)
  // After the screen is gone even a run that is started only then is over from the beginning.
  expect([third(), startRun()()]).toEqual([false, false])
})
