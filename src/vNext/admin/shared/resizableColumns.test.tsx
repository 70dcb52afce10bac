// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openTestPart, type TestPage } from '../../testing/openTestPart'
import { restoreColumnWidths, useResizableColumns } from './resizableColumns'

const KEY = 'qc.test.widths'
/**
 * The two minimums differ, so that a case shows whose limit was applied: a stored 20 for the name
 * column comes back as 48.
 */
const COLUMNS = [
  { id: 'name', label: '名称', min: 48 },
  { id: 'price', label: '价格', min: 80 },
]

it.each([
  ['{"name":95.6,"price":200,"gone":10}', { name: 96, price: 200 }],
  ['{"name":20,"price":80}', { name: 48, price: 80 }],
  // From before a column was added, or of another kind.
  ['{"name":95}', null],
  ['{"name":95,"price":"200"}', null],
  ['{"name":95,"price":1e999}', null],
  ['[95, 200]', null],
  ['null', null],
  ['not json', null],
])('reads the stored widths %s as %o', (stored, widths) => {
  // Written as raw text, so that broken JSON can be stored as well. `1e999` is valid JSON but
  // parses to Infinity: a number by type, which the check for finite widths still turns down.
  localStorage.setItem(KEY, stored)
  expect(restoreColumnWidths(COLUMNS, KEY)).toEqual(widths)
  localStorage.clear()
})

/**
 * `data-widths` shows the state of the hook, while the styles show what a drag has written
 * straight onto the table. The `col` elements get no width here, so any that they have comes from
 * the hook.
 */
function Table() {
  const { colWidths, tableRef, tableWidth, resizerProps } = useResizableColumns(COLUMNS, KEY)
  return (
    <table ref={tableRef} style={{ width: tableWidth ?? undefined }} data-widths={JSON.stringify(colWidths)}>
      <colgroup>
        {COLUMNS.map(({ id }) => (
          <col key={id} />
        ))}
      </colgroup>
      <thead>
        <tr>
          {COLUMNS.map(column => (
            <th key={column.id}>
              <span {...resizerProps(column)} />
            </th>
          ))}
        </tr>
      </thead>
    </table>
  )
}

let page: TestPage
/**
 * The width that every element reports, the table included. It is read at each call, so a test can
 * still change it after the page has opened.
 */
let measured = 0
beforeEach(async () => {
  measured = 120.4
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(
    () => new DOMRect(0, 0, measured, 20),
  )
  page = await openTestPart(<Table />)
})
afterEach(() => vi.restoreAllMocks())

/**
 * Aims at the grip of the price column by its label. The event must bubble, since React listens at
 * the root of the page.
 */
const send = (type: string, clientX = 0) =>
  page.perform(() =>
    page.find('调整「价格」列宽').dispatchEvent(new MouseEvent(type, { clientX, bubbles: true })),
  )
const widths = () => JSON.parse(page.find('table').dataset.widths ?? '')
const shownWidth = () => page.find('table').style.width

it('fixes all columns with the first drag, stores them at its end and forgets them on a double click', async () => {
  // No press came before this move, so there is no drag to continue and the widths stay unset.
  await send('pointermove', 500)
  expect(widths()).toBeNull()
  await send('pointerdown', 100)
  await send('pointermove', 130.6)
  // Both columns measure 120.4 and start at 120. The price becomes 120 + 130.6 - 100 = 150.6,
  // rounded to 151, and 120 + 151 makes 271.
  expect([shownWidth(), page.find('col').style.width]).toEqual(['271px', '120px'])
  // This would give 120 - 600 = -480, so the minimum of 80 holds and the table is 200 wide.
  // Storage stays empty until the release.
  await send('pointermove', -500)
  expect([shownWidth(), localStorage.getItem(KEY)]).toEqual(['200px', null])
  await send('pointerup')
  expect([widths(), localStorage.getItem(KEY)]).toEqual([{ name: 120, price: 80 }, '{"name":120,"price":80}'])
  await send('dblclick')
  expect([widths(), shownWidth(), localStorage.getItem(KEY)]).toEqual([null, '', null])
})

it('does nothing on a hidden table', async () => {
  // With a measured width of 0 the press is turned down before a drag begins; otherwise each
  // column would be fixed at its minimum.
  measured = 0
  await send('pointerdown', 100)
  await send('pointermove', 130)
  expect(widths()).toBeNull()
})
