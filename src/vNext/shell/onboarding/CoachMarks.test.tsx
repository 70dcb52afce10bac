// @vitest-environment jsdom
import { act } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { isCoachPending, seedCoachMarks } from '../kit/guides/marks'
import { CoachMarks } from './CoachMarks'

Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })

let root: Root
const bubbleText = () => document.querySelector('.qc-coach:not(.is-waiting) .qc-coach-text')?.textContent
const click = (selector: string) =>
  act(async () => {
    document.querySelector<HTMLElement>(selector)?.click()
    await vi.advanceTimersByTimeAsync(20)
  })
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
const mount = async () => {
  root = createRoot(document.getElementById('app') as HTMLElement)
  await act(async () => root.render(<CoachMarks userId="u1" />))
  await pass(20)
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  sessionStorage.clear()
  history.replaceState(null, '', '#/images')
  // Nothing has a size without a layout.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(100, 100, 80, 40))
  document.body.innerHTML = `
    <button class="qc-insp-head"></button><button class="qc-refimg-editown"></button><div id="app"></div>`
  seedCoachMarks('u1')
})

afterEach(() => {
  act(() => root.unmount())
  vi.restoreAllMocks()
  vi.useRealTimers()
})

it('goes through a section, past a control that never comes, and never again', async () => {
  const opened = vi.fn()
  document.querySelector('.qc-insp-head')?.addEventListener('click', opened)
  await mount()
  expect(bubbleText()).toContain('找灵感')

  await click('.qc-insp-head')
  expect(opened).toHaveBeenCalledOnce()
  expect(bubbleText()).toBeUndefined()

  // A reload goes on where this tab was.
  act(() => root.unmount())
  await mount()
  await pass(8 * 500)
  expect(bubbleText()).toBeUndefined()
  await pass(600)
  expect(bubbleText()).toContain('改一张照片')
  expect(document.querySelector('.qc-coach-hint')?.textContent).toBe('知道了')

  await click('.qc-coach-text')
  expect([document.querySelector('.qc-coach'), isCoachPending('u1', 'images')]).toEqual([null, false])
})

it('goes to a control once, and never back to one that was left', async () => {
  const away = new DOMRect(100, 5000, 80, 40)
  const rect = vi.mocked(Element.prototype.getBoundingClientRect)
  rect.mockReturnValue(away)
  const scroll = vi.fn()
  Element.prototype.scrollIntoView = scroll
  await mount()
  expect(scroll).toHaveBeenCalledOnce()
  rect.mockReturnValue(new DOMRect(100, 100, 80, 40))
  await pass(600)
  expect(bubbleText()).toContain('找灵感')
  rect.mockReturnValue(away)
  await pass(5000)
  expect([bubbleText(), scroll.mock.calls.length]).toEqual([undefined, 1])
})

it('brings a control out from below the button that stays in reach before it speaks of it', async () => {
  const scroll = vi.fn()
  Element.prototype.scrollIntoView = scroll
  const bar = document.createElement('div')
  bar.className = 'qc-studio-go'
  let top: Element | null = bar
  Object.defineProperty(document, 'elementFromPoint', { configurable: true, value: () => top })
  await mount()
  expect([bubbleText(), scroll.mock.calls.length]).toEqual([undefined, 1])
  top = null
  await pass(600)
  expect(bubbleText()).toContain('找灵感')
  Reflect.deleteProperty(document, 'elementFromPoint')
})

it('steps aside for a sheet and ends on Escape, but not while a word is composed', async () => {
  await mount()
  const press = (init: KeyboardEventInit) =>
    act(async () => void window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', ...init })))

  const overlay = Object.assign(document.createElement('div'), { className: 'qc-sheet-overlay' })
  document.body.append(overlay)
  await pass(600)
  expect(bubbleText()).toBeUndefined()
  await press({})
  overlay.remove()
  await pass(600)
  expect(bubbleText()).toContain('找灵感')

  await press({ isComposing: true })
  expect(isCoachPending('u1', 'images')).toBe(true)
  await press({})
  expect([bubbleText(), isCoachPending('u1', 'images')]).toEqual([undefined, false])
})

it('leaves whoever writes or gets an answer alone', async () => {
  await mount()
  const field = document.body.appendChild(document.createElement('textarea'))
  field.focus()
  const write = (value: string) => {
    field.value = value
    return act(async () => void field.dispatchEvent(new Event('input', { bubbles: true })))
  }
  await write('写')
  expect(bubbleText()).toBeUndefined()
  await write('')
  expect(bubbleText()).toContain('找灵感')

  document.body.insertAdjacentHTML(
    'beforeend',
    '<header class="qc-chat-top"><i class="qc-live"></i></header>',
  )
  await pass(600)
  expect(bubbleText()).toBeUndefined()
})
