// @vitest-environment jsdom
import { useRef } from 'react'
import { afterEach, expect, it, vi } from 'vitest'
import { closeLocalData, reopenLocalData } from '../../../core/storage/caches'
import { openTestPart } from '../../../testing/openTestPart'
import { leaveSignIn } from '../routing/leaveSignIn'
import { navigateTo, replaceHash, replaceRoute, signInHref } from '../routing/route'
import { useHashRoute } from '../routing/useHashRoute'
import { isAlike, readKept, writeKept } from './keptViews'
import { useKept, useKeptScroll } from './useKept'

// These tests take values and scroll positions off the screen and look at what comes back. `List`
// counts clicks in a kept value, and `Pages` mounts it by the address alone, so leaving `/list`
// unmounts it and a return has to read what was stored. Which stored values are taken, and how
// many steps are remembered, is tried without a page. `Letters` is a scrolling box whose content
// may come late.
afterEach(() => {
  // The spies on `Element.prototype` would otherwise measure the boxes of later tests too.
  vi.restoreAllMocks()
  sessionStorage.clear()
})

function List() {
  const [count, setCount] = useKept('count', 0)
  return (
    <button type="button" onClick={() => setCount(count => count + 1)}>
      {`count ${count}`}
    </button>
  )
}

function Pages() {
  return useHashRoute().path === '/list' ? <List /> : <p>elsewhere</p>
}

it('brings a value back with its step of the history, and with no other', async () => {
  const page = await openTestPart(<Pages />, {}, { address: '/list', strict: true })
  const go = async (move: () => void, expected: string) => {
    await page.perform(move)
    await page.until(expected)
  }
  await page.click('count 0')
  await page.click('count 1')
  // The page is still the same when only its address says more.
  await go(() => replaceRoute('/list', { from: 'me' }), 'count 2')
  await go(() => navigateTo('/me'), 'elsewhere')
  // The history is now `/list` with 2, `/me`, and a new `/list` that starts at 0 and gets 1. Two
  // steps back must find the 2, two forward the 1.
  await go(() => navigateTo('/list'), 'count 0')
  await page.click('count 0')
  await go(() => history.go(-2), 'count 2')
  await go(() => history.go(2), 'count 1')
  // The step stays where it is but gets another page, so its 1 must not return with `/list`.
  await go(() => replaceRoute('/me'), 'elsewhere')
  await go(() => replaceRoute('/list'), 'count 0')
})

it('finds a page as it was after a sign-in that took its place', async () => {
  const page = await openTestPart(<Pages />, {}, { address: '/list?userId=7' })
  await page.click('count 0')
  // This replaces the page within its step as well, yet the value must come back, and so must the
  // query, although only `/list` is named here.
  await page.perform(() => replaceHash(signInHref('/login', '/list', 'expired')))
  await page.until('elsewhere')
  await page.perform(leaveSignIn)
  await page.until('count 1')
  expect(location.hash).toBe('#/list?userId=7')
})

it.each([
  ['paid', 'all', true],
  [3, 'all', false],
  ['a-user', null, true],
  [{ id: 1 }, null, false],
  [null, 'all', false],
  [[], {}, false],
  [{ type: '', from: 'x' }, { type: 'all', from: null }, true],
  [{ type: '' }, { type: 'all', from: undefined }, true],
  [{ type: '' }, { type: 'all', from: '' }, false],
  [{ type: '', more: 1 }, { type: 'all' }, false],
])('%j stored where %j is usual: taken is %s', (stored, sample, isTaken) => {
  expect(isAlike(stored, sample)).toBe(isTaken)
})

it('remembers the last fifty steps, and nothing more of a user who has left', () => {
  const at = (step: number) => ({ userId: 'u1', entryId: `step ${step}`, name: 'filter' })
  // Steps 0 to 50 make 51 entries, one too many: the oldest goes, and step 1 is the first that is
  // left.
  for (let step = 0; step <= 50; step += 1) writeKept(at(step), step)
  expect([0, 1, 50].map(step => readKept(at(step)))).toEqual([undefined, 1, 50])

  closeLocalData('u1')
  // Written while the user's data are closed, so the 50 must still be there after reopening.
  writeKept(at(50), 'late')
  reopenLocalData('u1')
  expect(readKept(at(50))).toBe(50)
})

function Letters({ height }: { readonly height: number }) {
  const box = useRef<HTMLDivElement>(null)
  useKeptScroll('letters', box)
  return (
    <div ref={box} className="box">
      {height}
    </div>
  )
}

it.each([
  ['waits for the content', null, 700],
  ['leaves the box to a user who scrolls meanwhile', 'wheel', 0],
])('a box that is shown again %s', async (_name, event, expected) => {
  let height = 1000
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(100)
  // Reads the variable at each call, so `height` must be set before the part is shown again.
  vi.spyOn(Element.prototype, 'scrollHeight', 'get').mockImplementation(() => height)
  const page = await openTestPart(<Letters height={height} />)
  const box = () => page.find('.box')
  await page.perform(() => {
    box().scrollTop = 700
    box().dispatchEvent(new Event('scroll'))
  })
  await page.show(null)

  // Content of 100 in a box of 100 leaves nothing to scroll; at 2000 the range is 1900, and 700
  // fits.
  height = 100
  await page.show(<Letters height={height} />)
  expect(box().scrollTop).toBe(0)
  if (event) await page.perform(() => dispatchEvent(new Event(event)))
  height = 2000
  await page.show(<Letters height={height} />)
  expect(box().scrollTop).toBe(expected)
})
