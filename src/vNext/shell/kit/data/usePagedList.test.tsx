// @vitest-environment jsdom
import { useState } from 'react'
import { describe, expect, it, vi } from 'vitest'
import type { Page } from '../../../core/api/types'
import { type Answer, laterAnswer, openTestPart } from '../../../testing/openTestPart'
import { ListFoot } from '../ui/ListFoot'
import { readAgainInDoubt } from './doubt'
import { useAsyncResource } from './useAsyncResource'
import { type PagedListOptions, usePagedList, usePages } from './usePagedList'

/**
 * These tests hold back the answers of a list's pages and give them in a chosen order, to see
 * which rows, buttons and requests follow. `openList` mounts `List` over a map of open requests; a
 * test clicks, answers or fails one by its key, then compares the rows in `output`. `Pages` does
 * without that map, since its answers come at once and tell by themselves which call made them.
 * The last group unmounts the list and mounts it again, so that it has to regain its length from
 * what was kept.
 */
interface Line {
  readonly id: string
  readonly text?: string
}

interface ListProps {
  readonly resetOn: PagedListOptions<Line>['resetOn']
  readonly load: (filter: string, cursor?: string) => Promise<Page<Line>>
}

function List({ resetOn, load }: ListProps) {
  const [filter, setFilter] = useState('all')
  const first = useAsyncResource(() => load(filter), [filter], { keepDataOnError: true })
  const loadPage = (cursor: string) => load(filter, cursor)
  const list = usePagedList({
    first,
    loadPage,
    idOf: line => line.id,
    filters: [filter],
    resetOn,
    keep: 'lines',
  })
  return (
    <>
      <button type="button" onClick={() => setFilter('paid')}>
        paid
      </button>
      <button type="button" onClick={first.reload}>
        reload
      </button>
      <button type="button" onClick={() => list.replace({ id: 'b', text: 'B!' })}>
        change
      </button>
      <output>{list.items.map(({ id, text }) => text ?? id).join(' ')}</output>
      <ListFoot list={list} />
    </>
  )
}

/** A list over answers that the test gives, by filter and cursor: "all 2". */
async function openList(resetOn: ListProps['resetOn'] = 'filters') {
  const answers = new Map<string, Answer<Page<Line>>>()
  const load: ListProps['load'] = (filter, cursor = '') => {
    const answer = laterAnswer<Page<Line>>()
    // A first page has no cursor, so its key is trimmed to 'all'. Asking again under the same key
    // replaces the older entry: `answer` reaches the latest request, and `requests` names a
    // repeated one once.
    answers.set(`${filter} ${cursor}`.trim(), answer)
    return answer.promise
  }
  const page = await openTestPart(<List resetOn={resetOn} load={load} />)
  // Where the request was never made this does nothing, and only the later look at the rows fails.
  const answer = (request: string, ids: string, nextCursor: string | null = null) =>
    page.perform(() =>
      answers.get(request)?.resolve({ items: ids.split(' ').map(id => ({ id })), nextCursor }),
    )
  return {
    ...page,
    /** As when the user leaves the page and comes back to it. */
    openAgain: async () => {
      await page.show(null)
      // Cleared between the two mounts, so that `requests` names only what the new visit asks for.
      answers.clear()
      await page.show(<List resetOn={resetOn} load={load} />)
    },
    answer,
    fail: (request: string) => page.perform(() => answers.get(request)?.reject(new Error('断了'))),
    shown: () => page.element.querySelector('output')?.textContent,
    requests: () => [...answers.keys()],
  }
}

it('adds page after page, tries a failed one again, and names the end', async () => {
  const list = await openList()
  await list.answer('all', 'a b', '2')
  await list.click('加载更多')
  await list.fail('all 2')
  expect(list.has('加载更多')).toBe(false)
  // Puts a new open request under 'all 2' in place of the rejected one, which is what the next
  // answer needs.
  await list.click('重试')
  // A row that moved down meanwhile comes a second time.
  await list.answer('all 2', 'b c')
  expect(list.shown()).toBe('a b c')
  expect(list.text()).toContain('已经到底了')
})

it('drops what was asked for under an older filter, and offers no cursor of it', async () => {
  const list = await openList()
  await list.answer('all', 'a b', '2')
  await list.click('加载更多')
  await list.click('paid')
  expect(list.has('加载更多')).toBe(false)
  // Comes while 'paid' is still awaited, so a late row would have to show up beside or instead of
  // 'x'.
  await list.answer('all 2', 'late')
  await list.answer('paid', 'x', '2')
  expect(list.shown()).toBe('x')
  await list.click('加载更多')
  // Both filters hand out the cursor '2'; the key proves that it went out with the new filter.
  expect(list.requests()).toContain('paid 2')
})

// The reload brings only the first page. With 'filters' the further page 'c d' stays behind it,
// with 'arrival' it goes. In both cases the local 'B!' gives way to the new answer.
it.each([
  ['filters', 'A B c d'],
  ['arrival', 'A B'],
] as const)('after a reload, with a reset on %s, shows %s', async (resetOn, expected) => {
  const list = await openList(resetOn)
  await list.answer('all', 'a b', '2')
  await list.click('加载更多')
  await list.answer('all 2', 'c d')
  await list.click('change')
  expect(list.shown()).toBe('a B! c d')
  await list.click('reload')
  await list.answer('all', 'A B', '2')
  expect(list.shown()).toBe(expected)
})

function Pages({ load }: { readonly load: (cursor?: string) => Promise<Page<Line>> }) {
  const list = usePages(load, [], ({ id }) => id)
  return (
    <>
      <output>{list.items.map(({ id }) => id).join(', ')}</output>
      <ListFoot list={list} />
    </>
  )
}

it('keeps its length when it is read again after a lost answer', async () => {
  // Each id holds the cursor and the number of the call, so '2 of 4' is page 2 as the fourth call
  // gave it. Reading again takes calls 3 and 4, one for each page shown, and the next click is
  // call 5.
  const load = vi.fn(async (cursor = '1') => ({
    items: [{ id: `${cursor} of ${load.mock.calls.length}` }],
    nextCursor: cursor === '3' ? null : String(Number(cursor) + 1),
  }))
  const page = await openTestPart(<Pages load={load} />)
  await page.click('加载更多')
  expect(page.text()).toContain('1 of 1, 2 of 2')
  await page.perform(readAgainInDoubt)
  expect(page.text()).toContain('1 of 3, 2 of 4')
  await page.click('加载更多')
  expect(page.text()).toContain('1 of 3, 2 of 4, 3 of 5')
})

describe('a list that is shown again', () => {
  // Leaves a list with two further pages and comes back to it at the same step of the history,
  // with the first page answered. Capital letters tell the new rows from the old.
  const openAgain = async (resetOn?: ListProps['resetOn']) => {
    const list = await openList(resetOn)
    await list.answer('all', 'a', '2')
    for (const [cursor, id, next] of [
      ['2', 'b', '3'],
      ['3', 'c', '4'],
    ] as const) {
      await list.click('加载更多')
      await list.answer(`all ${cursor}`, id, next)
    }
    await list.openAgain()
    await list.answer('all', 'A', '2')
    return list
  }

  it.each(['filters', 'load'] as const)(
    'has as many pages as before, with what is in them now (reset on %s)',
    async resetOn => {
      const list = await openAgain(resetOn)
      await list.answer('all 2', 'B', '3')
      // With C the two further pages are there again, so the cursor '4' is not followed without a
      // click.
      await list.answer('all 3', 'C', '4')
      expect([list.shown(), list.requests()]).toEqual(['A B C', ['all', 'all 2', 'all 3']])
    },
  )

  it('stops at a failure', async () => {
    const list = await openAgain()
    await list.fail('all 2')
    // The failure has ended the loading by itself: the retry brings B, but its cursor '3' is left
    // to the user.
    await list.click('重试')
    await list.answer('all 2', 'B', '3')
    expect([list.shown(), list.requests()]).toEqual(['A B', ['all', 'all 2']])
  })

  it('stops when a filter changes', async () => {
    const list = await openAgain()
    // 'all 2' is still on its way here. The kept length belonged to the old filter, so the cursor
    // that comes with 'x' must not lead to a request for 'paid 2'.
    await list.click('paid')
    await list.answer('paid', 'x', '2')
    expect([list.shown(), list.requests()]).toEqual(['x', ['all', 'all 2', 'paid']])
  })
})
