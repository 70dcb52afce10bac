import { act } from 'react'
import { vi } from 'vitest'

const CONTROLS = 'a, button, input, textarea, select, summary, [role]'
const TURN_MS = 10
/** Parts that load on demand take their time on a busy machine. */
const MAX_TURNS = 1500

// Taken before any test replaces it by one that stands still.
const realTimeout = globalThis.setTimeout
const pause = (ms: number) => new Promise<void>(resolve => void realTimeout(resolve, ms))

/** Does something as a user would, and lets the page answer as far as it need not wait for the clock. */
export async function perform(action: () => unknown): Promise<void> {
  await act(async () => void action())
  for (let turn = 0; turn < 2; turn += 1) await act(() => pause(0))
}

/** The surface on top, where one is open: nothing behind it can be reached. */
function withinReach(): HTMLElement {
  const surfaces = [...document.querySelectorAll<HTMLElement>('[aria-modal=true]')]
  return surfaces.findLast(surface => !surface.closest('.is-closing')) ?? document.body
}

function nameOf(control: Element): string {
  const labels = 'labels' in control ? [...((control as HTMLInputElement).labels ?? [])] : []
  const name = control.getAttribute('aria-label') ?? labels[0]?.textContent ?? control.textContent
  return name.trim()
}

/** The control with this accessible name, or else the element that this selector finds. */
export function find(target: string): HTMLElement {
  const found = look(target)
  if (!found) throw new Error(`Nothing is called or matches "${target}" in: ${withinReach().textContent}`)
  return found
}

export const has = (target: string): boolean => look(target) !== null

function look(target: string): HTMLElement | null {
  const called = allWithinReach(CONTROLS).find(control => nameOf(control) === target)
  if (called) return called
  try {
    return allWithinReach(target)[0] ?? null
  } catch {
    // A name that is no selector.
    return null
  }
}

function allWithinReach(selector: string): HTMLElement[] {
  const reach = withinReach()
  const inside = [...reach.querySelectorAll<HTMLElement>(selector)]
  return reach.matches(selector) ? [reach, ...inside] : inside
}

export const click = (target: string): Promise<void> => perform(() => find(target).click())

/** Goes to a field and writes a text in place of what it holds. */
export function type(target: string, text: string): Promise<void> {
  const field = find(target)
  return perform(() => {
    // React notices only what the browser's own setter writes.
    const { set } = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value') ?? {}
    if (!set) throw new Error(`"${target}" takes no text`)
    field.focus()
    set.call(field, text)
    field.dispatchEvent(new Event('input', { bubbles: true }))
    field.dispatchEvent(new Event('change', { bubbles: true }))
  })
}

/** Presses a key where the focus is, and answers the event. */
export async function press(key: string, init: KeyboardEventInit = {}): Promise<KeyboardEvent> {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...init })
  await perform(() => (document.activeElement ?? document.body).dispatchEvent(event))
  return event
}

/** Waits until the page shows a text, or something else holds; also while the test's clock stands still. */
export async function until(expected: string | (() => unknown)): Promise<void> {
  const isThere = typeof expected === 'string' ? () => document.body.textContent.includes(expected) : expected
  for (let turn = 0; !isThere(); turn += 1) {
    if (turn === MAX_TURNS) throw new Error(`Still no ${expected} in: ${document.body.textContent}`)
    await act(async () => {
      if (vi.isFakeTimers()) await vi.advanceTimersByTimeAsync(TURN_MS)
      await pause(TURN_MS)
    })
  }
}
