// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openTestPart, type TestPage } from '../../testing/openTestPart'
import { useDragReorder } from './useDragReorder'

const KEY = 'qc.test.order'
const ITEMS = [...'ABCDE']
const idOf = (item: string) => item
/**
 * In pixels, from the top: A covers 0 to 20, C 20 to 40 and E 40 to 60. Their middles at 10, 30
 * and 50 decide where a drop lands.
 */
const ITEM_SIZE = 20

/** The items A, C and E stand below each other, each with a button of its own. */
let hidden = ['B', 'D']
const onClick = vi.fn()

/**
 * `data-order` names all items, hidden ones too, so a test can see that B and D keep their places.
 * The reset button is there only while an order of the user's own exists.
 */
function List() {
  const { orderedItems, dragProps, dropClass, hasCustomOrder, resetOrder } = useDragReorder(ITEMS, idOf, KEY)
  const shown = orderedItems.filter(item => !hidden.includes(item))
  return (
    <>
      <ol data-order={orderedItems.join('')}>
        {shown.map(item => (
          <li key={item} {...dragProps(item)} className={dropClass(item)}>
            <button type="button" onClick={onClick}>
              {item}
            </button>
          </li>
        ))}
      </ol>
      {hasCustomOrder && (
        <button type="button" onClick={resetOrder}>
          reset
        </button>
      )}
    </>
  )
}

let page: TestPage
beforeEach(async () => {
  // Set anew for each test, because the last one changes which items are hidden.
  hidden = ['B', 'D']
  onClick.mockReset()
  // A plain function, as it needs `this` to find the element's place among its siblings. All left
  // edges are 0 while the tops differ, so the hook picks the vertical axis by itself.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
    const place = [...(this.parentElement?.children ?? [])].indexOf(this)
    return new DOMRect(0, place * ITEM_SIZE, 100, ITEM_SIZE)
  })
  page = await openTestPart(<List />)
})
afterEach(() => vi.restoreAllMocks())

const item = (id: string) => page.find(`[data-drag-id=${id}]`)
const order = () => page.find('ol').dataset.order
const marks = () => [...page.element.querySelectorAll('li')].map(({ className }) => className)

interface Pointer {
  readonly pointerType?: string
  readonly button?: number
}

function send(
  type: string,
  target: Element,
  clientY: number,
  { pointerType = 'mouse', button }: Pointer = {},
) {
  const event = new MouseEvent(type, { clientX: 5, clientY, button: button ?? 0, bubbles: true })
  // The test page knows no pointer events of its own.
  return page.perform(() => target.dispatchEvent(Object.assign(event, { pointerType })))
}

/** The release and its click come in one task. */
async function release(target: Element, clientY: number): Promise<boolean> {
  // `dispatchEvent` returns false when a handler prevented the default: here, when the hook
  // swallowed the click that follows a drag.
  let isFollowed = true
  await page.perform(() => {
    target.dispatchEvent(new MouseEvent('pointerup', { clientX: 5, clientY, bubbles: true }))
    isFollowed = target.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
  })
  return isFollowed
}

/**
 * Resolves to whether the click at the end went through. Only the press carries the kind of
 * pointer and the button, for the hook judges them there and ignores moves without an accepted
 * press.
 */
async function drag(id: string, fromY: number, toY: number, pointer?: Pointer): Promise<boolean> {
  const target = item(id)
  await send('pointerdown', target, fromY, pointer)
  await send('pointermove', target, toY)
  return release(target, toY)
}

it('marks where an item will land, moves it there on release and follows no link', async () => {
  const last = item('E')
  await send('pointerdown', last, 50)
  // At 5 the pointer is above the middle of A, so no item comes before it and the target is place
  // 0: A gets the line, and E is marked as the one being dragged.
  await send('pointermove', last, 5)
  expect(marks()).toEqual(['qc-drop-y-before', '', 'qc-drag-source'])
  expect(document.documentElement.className).toBe('qc-drag-noselect')
  expect(await release(last, 5)).toBe(false)

  // The visible A, C, E become E, A, C and share the first, third and fifth places; B and D stay
  // second and fourth.
  expect([order(), marks(), document.documentElement.className]).toEqual(['EBADC', ['', '', ''], ''])
  expect(localStorage.getItem(KEY)).toBe('["E","B","A","D","C"]')
  // The next click is an ordinary one again.
  await page.click('[data-drag-id=A] button')
  expect(onClick).toHaveBeenCalledOnce()

  await page.click('reset')
  expect([order(), localStorage.getItem(KEY)]).toEqual(['ABCDE', null])
})

// Each press is at 10. At 15 and at 25 only the middle of A lies before the pointer, which gives
// target 1, right behind A itself. At 45 the target would be 2 and the order CBADE, so the last
// two cases would show a drag that was wrongly accepted.
it.each([
  { what: 'four pixels are a click', to: 14, isClick: true },
  { what: 'five pixels are a drag, though one without a move', to: 15, isClick: false },
  { what: 'a drop right behind itself changes nothing', to: 25, isClick: false },
  { what: 'a finger scrolls', to: 45, pointer: { pointerType: 'touch' }, isClick: true },
  { what: 'another button does nothing', to: 45, pointer: { button: 2 }, isClick: true },
])('$what', async ({ to, pointer, isClick }) => {
  expect(await drag('A', 10, to, pointer)).toBe(isClick)
  expect([order(), localStorage.getItem(KEY)]).toEqual(['ABCDE', null])
})

it('leaves a control inside an item alone: it keeps its own clicks', async () => {
  // The press lands on the button, so the hook notes no start, and the move that follows has
  // nothing to measure its distance from.
  await send('pointerdown', page.find('[data-drag-id=A] button'), 10)
  await send('pointermove', item('A'), 45)
  expect(marks()).toEqual(['', '', ''])
})

it('ends a drag whose item went away, and swallows no later click', async () => {
  await send('pointerdown', item('E'), 50)
  await send('pointermove', item('E'), 5)
  // Takes the dragged row off the page and brings B and D in. The release then reaches the
  // listener on the window instead of the row's own handler, which ends the drag without a drop:
  // the order stays as it was.
  hidden = ['E']
  await page.show(<List />)
  await page.perform(() => document.body.dispatchEvent(new MouseEvent('pointerup', { bubbles: true })))
  expect([document.documentElement.className, order()]).toEqual(['', 'ABCDE'])
  await page.click('[data-drag-id=A] button')
  expect(onClick).toHaveBeenCalledOnce()
})
