// @vitest-environment jsdom
import { act, type ReactNode } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { busyCount } from '../../../../core/flags/busy'
import { backHandlerStack } from '../../routing/backStack'
import { isPageHeld, leavePage } from '../../routing/leaveGuard'
import { ConfirmDialog } from './ConfirmDialog'
import { Dialog } from './Dialog'
import { Sheet } from './Sheet'
import { firstDrawerWidthPct, minDrawerWidthPct, readDrawerWidthPct } from './SideDrawer'

// React expects this flag where updates are wrapped in act, and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)

let root: Root
const onClose = vi.fn()

// Each test gets a fresh page and fake timers, so closing delays pass only when wait says so. The
// opener stands outside the element React renders into and therefore survives every render.
beforeEach(() => {
  vi.useFakeTimers()
  document.body.innerHTML =
    '<div class="vnext"><button id="opener"></button><div class="qc-screen"></div></div>'
  root = createRoot(find('.qc-screen'))
  onClose.mockReset()
})

// Unmounting must hand back whatever the surfaces took: a busy mark or back handler left behind
// fails the test that caused it. The unmount comes first, as open surfaces may still hold both.
afterEach(() => {
  act(() => root.unmount())
  expect(busyCount()).toBe(0)
  expect(backHandlerStack).toEqual([])
  vi.useRealTimers()
})

const show = (node: ReactNode) => act(() => root.render(node))
/**
 * Timers that set state have to fire inside act, or the page would not be up to date for the next
 * check.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms))
/**
 * Names in page order. A surface that is still closing is listed too, which is why some tests wait
 * before they look.
 */
const dialogs = () =>
  [...document.querySelectorAll('[role="dialog"]')].map(
    panel => panel.ariaLabel ?? panel.getAttribute('aria-label'),
  )

function find(selector: string): HTMLElement {
  const element = document.querySelector<HTMLElement>(selector)
  if (!element) throw new Error(`Nothing matches ${selector}`)
  return element
}

/**
 * Goes to whatever has the focus, as a real key would, and returns the event so that a test can
 * see whether it was taken.
 */
function press(key: string, init: KeyboardEventInit = {}): KeyboardEvent {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...init })
  act(() => (document.activeElement ?? document.body).dispatchEvent(event))
  return event
}

/**
 * Takes the first button with exactly this text. Without a match nothing happens, and the checks
 * that follow have to notice.
 */
function clickText(text: string): void {
  const button = [...document.querySelectorAll('button')].find(element => element.textContent === text)
  act(() => button?.click())
}

/**
 * Begins at 100 and ends at 100 + distance, with a single move between, so distance is just what
 * the sheet measures.
 */
function drag(distance: number, pointerType = 'touch'): void {
  const grip = find('.qc-sheet-grip')
  // The test page knows no pointer events of its own.
  const send = (type: string, clientY: number) =>
    act(() =>
      grip.dispatchEvent(Object.assign(new MouseEvent(type, { clientY, bubbles: true }), { pointerType })),
    )
  send('pointerdown', 100)
  send('pointermove', 100 + distance)
  send('pointerup', 100 + distance)
}

describe('two open surfaces', () => {
  // Only a mock: the dialog stays open after Escape until the test renders it closed.
  const closeDialog = vi.fn()
  const both = (isDialogOpen: boolean) => (
    <>
      <Dialog open={isDialogOpen} onClose={closeDialog} title="upper">
        <input id="inside" />
      </Dialog>
      <Sheet open onClose={onClose} title="lower">
        <button type="button">below</button>
      </Sheet>
    </>
  )

  // The dialog comes before the sheet in the tree but opens after it, so an order taken from the
  // tree would fail here.
  it('keeps focus, Tab, Escape and the top layer with the one opened last', () => {
    find('#opener').focus()
    show(both(false))
    expect(document.activeElement).toBe(find('.qc-sheet'))
    show(both(true))
    expect(document.activeElement).toBe(find('.qc-dialog'))
    // Written first in the page, opened last.
    expect(find('.qc-dialog-layer').style.getPropertyValue('--stack')).toBe('1')
    expect(find('.qc-sheet').style.getPropertyValue('--stack')).toBe('0')

    find('#inside').focus()
    // The input is the last stop in the dialog, so Tab wraps round to the close button and
    // Shift+Tab leads back.
    expect(press('Tab').defaultPrevented).toBe(true)
    expect(document.activeElement?.getAttribute('aria-label')).toBe('关闭')
    press('Tab', { shiftKey: true })
    expect(document.activeElement).toBe(find('#inside'))

    press('Escape')
    expect(closeDialog).toHaveBeenCalledOnce()
    // One Escape reaches the upper surface alone.
    expect(onClose).not.toHaveBeenCalled()

    show(both(false))
    // Closing the upper surface gives the focus to the lower one, and removing that one gives it
    // to the opener: each returns it one step.
    expect(document.activeElement).toBe(find('.qc-sheet'))
    press('Escape')
    expect(onClose).toHaveBeenCalledOnce()
    show(null)
    expect(document.activeElement).toBe(find('#opener'))
  })
})

describe('Sheet', () => {
  const sheet = (props: Partial<Parameters<typeof Sheet>[0]> = {}) => (
    <Sheet open onClose={onClose} title="settings" {...props}>
      body
    </Sheet>
  )

  it('asks before it drops unsaved input, whichever way it is closed', () => {
    // The drag of 200 is well past the threshold, so the question alone keeps the sheet open.
    const ways = [() => press('Escape'), () => act(() => find('.qc-sheet-overlay').click()), () => drag(200)]
    for (const close of ways) {
      show(sheet({ dirty: true }))
      close()
      expect(dialogs()).toContain('放弃未保存的修改？')
      clickText('取消')
      // Lets the question finish closing; until then it would still be listed.
      wait(160)
      expect(dialogs()).toEqual(['settings'])
    }
    expect(onClose).not.toHaveBeenCalled()
    // After three refusals the sheet must still ask, and this time the answer lets the input go.
    press('Escape')
    clickText('放弃')
    expect(onClose).toHaveBeenCalledOnce()
  })

  it('holds the page while it has unsaved input, and asks the same before that goes', () => {
    const go = vi.fn()
    const leave = () => act(() => leavePage(go))
    show(sheet())
    // A sheet without unsaved input leaves the page free.
    expect(isPageHeld()).toBe(false)
    show(sheet({ dirty: true }))
    leave()
    clickText('取消')
    // Staying forgets the wish to leave as well; the page must not go later by itself.
    expect([go.mock.calls.length, onClose.mock.calls.length]).toEqual([0, 0])
    leave()
    clickText('放弃')
    // One answer settles both: the sheet closes and the page is left, each once.
    expect([go.mock.calls.length, onClose.mock.calls.length]).toEqual([1, 1])
  })

  it.each([
    ['closes', sheet({ open: false, dirty: true })],
    ['goes', null],
  ])('asks nothing when it %s and leads elsewhere in one breath', (_, next) => {
    const go = vi.fn()
    show(sheet({ dirty: true }))
    // Inside one act the new render is still pending when leavePage is called, so the guard is
    // asked while it still holds. The wish is kept and carried out by the effect's cleanup as the
    // input disappears.
    act(() => {
      root.render(next)
      leavePage(go)
    })
    expect(go).toHaveBeenCalledOnce()
    expect(isPageHeld()).toBe(false)
    expect(dialogs()).not.toContain('放弃未保存的修改？')
  })

  it.each([
    ['is sent', sheet({ open: false }), 1],
    ['is refused', sheet({ dirty: true }), 0],
  ])('offers to drop nothing that is on its way, and leaves once it %s', (_, next, left) => {
    const go = vi.fn()
    // Dirty and blocked together stand for input on its way.
    show(sheet({ dirty: true, closeDisabled: true }))
    act(() => leavePage(go))
    // The wish to leave is neither carried out nor turned into a question yet.
    expect([go.mock.calls.length, dialogs()]).toEqual([0, ['settings']])
    // When sent, the sheet closes and is unblocked in the same render. The cleanup that leaves the
    // page is declared before the one that drops the wish, so it gets there first. When refused,
    // only the second runs and go is never called.
    show(next)
    expect(go).toHaveBeenCalledTimes(left)
    expect(dialogs()).not.toContain('放弃未保存的修改？')
  })

  it('closes on a drag of more than 90 pixels by finger', () => {
    show(sheet())
    // Exactly 90 is not enough, and a mouse does not drag however far it goes.
    drag(90)
    drag(300, 'mouse')
    expect(onClose).not.toHaveBeenCalled()
    drag(91)
    expect(onClose).toHaveBeenCalledOnce()
  })

  it.each([{ dismissible: false }, { closeDisabled: true }])(
    'stays open with %o, and takes the back action',
    props => {
      show(sheet(props))
      // The key is used up although nothing closes; otherwise it would be free to act on something
      // else.
      expect(press('Escape').defaultPrevented).toBe(true)
      // True tells the caller that the back action has been dealt with.
      expect(backHandlerStack.at(-1)?.()).toBe(true)
      act(() => find('.qc-sheet-overlay').click())
      drag(200)
      expect(onClose).not.toHaveBeenCalled()
      expect(document.querySelector('.qc-sheet-grabber')).toBeNull()
    },
  )

  it('leaves the Escape key to an input method that is composing', () => {
    show(sheet())
    // An input method shows itself in two ways: by the composing flag, or by key code 229 without
    // it. Either has to be enough.
    press('Escape', { isComposing: true })
    press('Escape', { keyCode: 229 })
    expect(onClose).not.toHaveBeenCalled()
  })

  it('stays for its closing animation, and for good when opened again meanwhile', () => {
    show(sheet())
    show(sheet({ open: false }))
    expect(find('.qc-sheet').classList).toContain('is-closing')
    // One millisecond before the sheet would go. Opening it again must cancel that timer, or the
    // longer wait below would find it gone.
    wait(199)
    show(sheet())
    wait(500)
    expect(dialogs()).toEqual(['settings'])
    show(sheet({ open: false }))
    wait(200)
    expect(dialogs()).toEqual([])
  })
})

it('shows the last content of a dialog while it closes', () => {
  const dialog = (open: boolean, name: string) => (
    <Dialog open={open} onClose={onClose} title={name} footer={name && <button type="button">{name}</button>}>
      {name}
    </Dialog>
  )
  show(dialog(true, 'card'))
  // The caller has already emptied title, footer and content here, yet the dialog must not go
  // blank while it fades.
  show(dialog(false, ''))
  expect(find('.qc-dialog-foot').textContent).toBe('card')
  wait(160)
  expect(dialogs()).toEqual([])
})

it('takes no answer from the rest of the double click that opened the question', () => {
  const onConfirm = vi.fn()
  show(<ConfirmDialog open title="?" message="" onConfirm={onConfirm} onCancel={onClose} />)
  const click = (detail: number) =>
    act(() => find('.qc-btn-primary').dispatchEvent(new MouseEvent('click', { bubbles: true, detail })))
  // A click's detail counts the presses in a row: 2 is the second half of a double click, 1 a
  // press of its own.
  click(2)
  expect(onConfirm).not.toHaveBeenCalled()
  click(1)
  expect(onConfirm).toHaveBeenCalledOnce()
})

it('reads the stored drawer width within its bounds', () => {
  const read = (stored: string) => {
    localStorage.setItem('qc.vnext.drawerWidthPct', stored)
    return readDrawerWidthPct()
  }
  // 9 and 89 lie just outside 10 to 88 and 'wide' is no number, so all three fall back to 53; 88
  // shows that the limit itself is allowed.
  expect(['9', '89', 'wide', '12', '88'].map(read)).toEqual([53, 53, 53, 12, 88])
  // 240 / 1000 is 24%; at 400 the result would be 60% and is held at 28%.
  expect([0, 400, 1000].map(minDrawerWidthPct)).toEqual([28, 28, 24])
  // 328 / 400 is 82%; at 1000 the 32.8% give way to the default.
  expect([0, 400, 1000].map(firstDrawerWidthPct)).toEqual([53, 82, 53])
})
