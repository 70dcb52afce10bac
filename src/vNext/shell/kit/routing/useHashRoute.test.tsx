// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { pushBackHandler } from './backStack'
import { holdPage } from './leaveGuard'
import { goUp, navigateTo, replaceRoute } from './route'
import { useHashRoute } from './useHashRoute'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

const rendered: string[] = []
function Page() {
  rendered.push(useHashRoute().path)
  return null
}

/** Lets the browser tell about the new address, and go back and tell again; turns, because time runs out on a busy machine. */
const move = (go: () => void) =>
  act(async () => {
    go()
    for (let turn = 0; turn < 10; turn += 1) await new Promise(resolve => setTimeout(resolve))
  })

let unmount: () => void
beforeEach(async () => {
  history.replaceState(null, '', '#/me/erasure')
  rendered.length = 0
  const root = createRoot(document.createElement('div'))
  await act(async () => root.render(<Page />))
  unmount = () => act(() => root.unmount())
})
afterEach(() => unmount())

it('follows moves with and without a step in the history', async () => {
  const steps = history.length
  await move(() => replaceRoute('/keys'))
  expect([rendered.at(-1), history.length]).toEqual(['/keys', steps])
  await move(() => navigateTo('/usage'))
  expect([rendered.at(-1), history.length]).toEqual(['/usage', steps + 1])
})

it('goes up to the page that the user came from, once however often it is asked, and whatever stands there now', async () => {
  await move(() => navigateTo('/wallet', { from: 'me' }))
  await move(() => navigateTo('/usage'))
  await move(() => {
    goUp('#/wallet')
    goUp('#/wallet')
  })
  expect([rendered.at(-1), location.hash]).toEqual(['/wallet', '#/wallet?from=me'])
  await move(() => replaceRoute('/keys'))
  await move(() => history.forward())
  expect(rendered.at(-1)).toBe('/usage')
  await move(() => goUp('#/wallet'))
  expect(rendered.at(-1)).toBe('/wallet')
  await move(() => history.back())
  expect(rendered.at(-1)).toBe('/me/erasure')
})

it('stays on a held page, whichever way it is left, until the user agrees', async () => {
  let leave = () => {}
  let asked = 0
  const release = holdPage(wanted => {
    asked += 1
    leave = wanted
  })
  const unload = new Event('beforeunload', { cancelable: true })
  dispatchEvent(unload)
  expect(unload.defaultPrevented).toBe(true)

  await move(() => replaceRoute('/keys'))
  await move(() => navigateTo('/usage'))
  expect([asked, location.hash]).toEqual([2, '#/me/erasure'])
  expect(new Set(rendered)).toEqual(new Set(['/me/erasure']))

  await move(() => leave())
  expect([rendered.at(-1), location.hash]).toEqual(['/usage', '#/usage'])
  release()
  await move(() => navigateTo('/me'))
  expect([asked, rendered.at(-1)]).toEqual([2, '/me'])
})

it('closes what lies over the page before "back" leaves it', async () => {
  await move(() => navigateTo('/keys'))
  // Has nothing to close.
  const removeIdle = pushBackHandler(() => false)
  let closed = 0
  const remove = pushBackHandler(() => {
    closed += 1
    remove()
    return true
  })
  await move(() => history.back())
  expect([closed, location.hash, rendered.at(-1)]).toEqual([1, '#/keys', '/keys'])
  await move(() => history.back())
  expect([closed, rendered.at(-1)]).toEqual([1, '/me/erasure'])
  removeIdle()
})

it('leaves the application from the page on screen, not by way of the one that the visit began with', async () => {
  await move(() => navigateTo('/wallet'))
  await move(() => navigateTo('/chat'))
  history.replaceState({ qcEntry: { id: 'first', step: 0 } }, '')
  await move(() => dispatchEvent(new PopStateEvent('popstate')))
  const steps = history.length
  pushBackHandler(() => false)()
  expect(history.length).toBe(steps + 1)
  await move(() => replaceRoute('/keys'))
  rendered.length = 0
  await move(() => history.back())
  expect(rendered).toEqual(['/wallet'])
})

it('takes "back" off a held page back: staying costs no step, leaving goes where it was meant to', async () => {
  await move(() => navigateTo('/keys'))
  await move(() => navigateTo('/usage'))
  await move(() => navigateTo('/feedback'))
  const questions: (() => void)[] = []
  const release = holdPage(leave => questions.push(leave))
  rendered.length = 0

  for (const steps of [-1, -2]) {
    await move(() => history.go(steps))
    expect(location.hash).toBe('#/feedback')
  }
  expect([questions.length, rendered]).toEqual([2, []])

  await move(() => questions.at(-1)?.())
  expect([rendered.at(-1), location.hash]).toEqual(['/keys', '#/keys'])
  release()
  await move(() => history.forward())
  expect(rendered.at(-1)).toBe('/usage')
})
