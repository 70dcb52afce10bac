// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest'
import type { Page } from '../../../../core/api/types'
import { laterAnswer, openTestPart } from '../../../../testing/openTestPart'
import { usePages } from '../../data/usePagedList'
import { waitFrames } from '../../device/timing'
import { ACTIONS_COLUMN, type Column } from './columns'
import { DataTable } from './DataTable'
import { PagedTable } from './PagedTable'

interface Key {
  readonly id: string
  readonly name: string
  readonly limit?: string
}

afterEach(() => vi.unstubAllGlobals())

const idOf = ({ id }: Key) => id
const drawn: string[] = []
const COLUMNS: readonly Column<Key>[] = [
  {
    id: 'name',
    label: '名称',
    place: 'title',
    cell: ({ id, name }) => {
      drawn.push(id)
      return name
    },
  },
  { id: 'limit', label: '限额', cell: ({ limit }) => limit, inCard: ({ limit }) => limit && `${limit} / 月` },
]
const KEYS = [
  { id: 'a', name: 'Alpha', limit: '¥5' },
  { id: 'b', name: 'Beta' },
]

const table = (rows: readonly Key[], onStop: (row: Key) => void, stopping = '') => (
  <DataTable
    label="keys"
    rows={rows}
    idOf={idOf}
    columns={COLUMNS}
    actions={({ id, ...row }) => [
      { label: `stop ${id}`, disabled: id === stopping, onSelect: () => onStop({ id, ...row }) },
    ]}
  />
)

it('draws only the row that changed, and runs its actions as they are now', async () => {
  const page = await openTestPart(table(KEYS, () => {}))
  expect(page.element.querySelector('tbody tr:last-child')?.textContent).toContain('—')
  drawn.length = 0
  const onStop = vi.fn()
  await page.show(table([{ ...KEYS[0], id: 'a', name: 'Alpha 2' }, ...KEYS.slice(1)], onStop))
  expect(drawn).toEqual(['a'])
  await page.click('stop b')
  expect(onStop).toHaveBeenCalledExactlyOnceWith(KEYS[1])

  await page.show(table(KEYS, onStop, 'b'))
  expect(page.element.querySelector(':disabled')?.textContent).toBe('stop b')
})

it('leaves the rows of a live list where they are when others come in above them', async () => {
  const keys = Array.from({ length: 20 }, (_, index) => ({ id: `${index}`, name: `Key ${index}` }))
  const live = (rows: readonly Key[]) => (
    <DataTable live label="keys" rows={rows} idOf={idOf} columns={COLUMNS} />
  )
  const page = await openTestPart(live(keys.slice(1)))
  const rows = () => [...page.element.querySelectorAll('tbody tr')]
  const before = rows()
  await page.show(live(keys))
  expect(rows().every((row, index) => index === 0 || row === before[index - 1])).toBe(true)
})

it('keeps the focus on its row, or gives it to the one that takes its place', async () => {
  const gamma = { id: 'c', name: 'Gamma' }
  const page = await openTestPart(table([...KEYS, gamma], () => {}))
  const focused = () => document.activeElement?.textContent
  page.find('stop b').focus()
  await page.show(table([...KEYS, gamma], () => {}, 'b'))
  await page.show(table([...KEYS, gamma], () => {}))
  expect(focused()).toBe('stop b')

  await page.show(table([...KEYS.slice(0, 1), gamma], () => {}))
  await vi.waitFor(() => expect(document.activeElement?.tagName).toBe('TR'))
  expect(focused()).toContain('Gamma')
  await page.show(table(KEYS.slice(0, 1), () => {}))
  await vi.waitFor(() => expect(focused()).toContain('Alpha'))
})

interface FilteredKeysProps {
  readonly filter: string
  readonly load: () => Promise<Page<Key>>
}

function FilteredKeys({ filter, load }: FilteredKeysProps) {
  const list = usePages(load, [filter], idOf)
  return (
    <>
      <button type="button" onClick={list.first.reload}>
        reload
      </button>
      <PagedTable sticky label="keys" list={list} idOf={idOf} columns={COLUMNS} empty="none" />
    </>
  )
}

it('begins at the top for other filters, once their rows are there, and stays where it is when loaded again', async () => {
  let answer = laterAnswer<Page<Key>>()
  const list = (filter: string) => <FilteredKeys filter={filter} load={() => answer.promise} />
  const page = await openTestPart(list(''))
  const arrive = () => page.perform(() => answer.resolve({ items: KEYS, nextCursor: null }))
  await arrive()
  const box = page.find('.qc-table-wrap')
  box.scrollTop = 80
  answer = laterAnswer()
  await page.click('reload')
  await arrive()
  expect(box.scrollTop).toBe(80)
  answer = laterAnswer()
  await page.show(list('live'))
  expect(box.scrollTop).toBe(80)
  await arrive()
  expect(box.scrollTop).toBe(0)
})

it('never lets rows pass for those of a filter that could not be loaded', async () => {
  const page = await openTestPart(
    <FilteredKeys filter="" load={async () => ({ items: KEYS, nextCursor: null })} />,
  )
  expect(page.has('[aria-busy]')).toBe(false)
  await page.show(<FilteredKeys filter="live" load={() => Promise.reject(new Error('offline'))} />)
  expect(page.has('[aria-busy]')).toBe(true)
})

/** An observer by which all that is watched comes into sight, or leaves it, when the test says so. */
function stubSight(): (isIntersecting: boolean) => void {
  let report = (_isIntersecting: boolean) => {}
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      readonly #targets = new Set<Element>()
      constructor(tell: (entries: object[]) => void) {
        report = isIntersecting =>
          tell(
            [...this.#targets].map(target => ({
              target,
              isIntersecting,
              boundingClientRect: { height: 90 },
            })),
          )
      }
      observe(target: Element) {
        this.#targets.add(target)
      }
      unobserve(target: Element) {
        this.#targets.delete(target)
      }
    },
  )
  return isIntersecting => report(isIntersecting)
}

it('puts away what has left the view, but not what is selected to be copied, nor what a short list shows', async () => {
  const report = stubSight()
  const keys = Array.from({ length: 60 }, (_, index) => ({ id: `${index}`, name: `Key ${index}` }))
  const page = await openTestPart(table(keys, () => {}))
  const selection = getSelection()
  selection?.selectAllChildren(page.find('[data-row="2"]'))
  // From then on they are watched.
  await waitFrames(1)
  await page.perform(() => report(false))
  await page.until(() => !page.has('stop 0'))
  expect(page.has('stop 2')).toBe(true)
  await page.perform(() => {
    selection?.removeAllRanges()
    document.dispatchEvent(new Event('selectionchange'))
  })
  await page.until(() => !page.has('stop 2'))

  await page.show(table(keys.slice(0, 6), () => {}))
  expect([page.has('stop 0'), page.has('stop 2')]).toEqual([true, true])
})

/** Searches the page as browsers do: what was hidden and goes away when it is found is searched for again from there. */
function search(words: string, isUpwards: boolean): string | undefined {
  const place = document.createRange()
  place.selectNodeContents(document.body)
  place.collapse(!isUpwards)
  while (true) {
    const matches = [...document.querySelectorAll<HTMLElement>('[hidden]:not(:has(*)), [data-row]')].filter(
      element =>
        element.textContent?.includes(words) && place.comparePoint(element, 0) === (isUpwards ? -1 : 1),
    )
    const match = matches.at(isUpwards ? -1 : 0)
    if (!match?.hidden) return match?.dataset.row
    place.selectNodeContents(match)
    match.dispatchEvent(new Event('beforematch'))
    if (!place.collapsed) return
  }
}

it('shows the browser where rows are that are not drawn, whichever way it searches', async () => {
  stubSight()
  const keys = Array.from({ length: 200 }, (_, index) => ({
    id: `${index}`,
    name: `Key ${index}.`,
    limit: `¥${index}.`,
  }))
  const page = await openTestPart(table(keys, () => {}))
  await page.until('Key 199.')
  for (const [name, id, isUpwards] of [
    ['Key ', '150', false],
    ['Key ', '154', true],
    ['¥', '90', true],
  ] as const) {
    expect(page.has(`[data-row="${id}"]`)).toBe(false)
    await page.perform(() => expect(search(`${name}${id}.`, isUpwards)).toBe(id))
  }
})

it('becomes cards on a phone, with the same actions and without empty values', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true, addEventListener() {}, removeEventListener() {} }))
  const onStop = vi.fn()
  const page = await openTestPart(table(KEYS, onStop))
  const [alpha, beta] = page.element.querySelectorAll('article')
  expect(alpha?.textContent).toContain('限额¥5 / 月')
  expect(beta?.textContent).toBe('Betastop b')
  await page.click('stop a')
  expect(onStop).toHaveBeenCalledOnce()
})

it('stands rows under their headings, actions in their column, and what is unfolded under its row', async () => {
  const [alpha, beta] = KEYS
  const page = await openTestPart(
    <DataTable
      label="keys"
      rows={[]}
      groups={[
        { id: 'live', head: 'Live', rows: KEYS.slice(1) },
        { id: 'empty', head: 'Empty', rows: [] },
        { id: 'old', head: 'Old', rows: KEYS.slice(0, 1) },
      ]}
      idOf={idOf}
      columns={[ACTIONS_COLUMN, ...COLUMNS]}
      actions={row => [
        { label: 'stop', name: `stop ${row.name}` },
        { label: 'own', isNote: true },
      ]}
      below={row => row === beta && 'history'}
    />,
  )
  const lines = [...page.element.querySelectorAll('tr')].map(({ cells }) =>
    [...cells].map(cell => cell.textContent),
  )
  expect(lines).toEqual([
    ['操作', '名称', '限额'],
    ['Live'],
    ['stopown', 'Beta', '—'],
    ['history'],
    ['Empty'],
    ['Old'],
    ['stopown', 'Alpha', '¥5'],
  ])
  expect(page.has(`stop ${alpha?.name}`)).toBe(true)
})
