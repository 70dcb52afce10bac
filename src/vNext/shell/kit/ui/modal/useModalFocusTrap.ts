import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'
import { beginBusy, endBusy } from '../../../../core/flags/busy'
import { pushBackHandler, runBackHandler } from '../../routing/backStack'
import { isComposing } from '../composing'

const FOCUSABLE_SELECTOR =
  'button:not(:disabled), [href], input, textarea, select, [tabindex]:not([tabindex="-1"])'

/** One token per open surface, newest last: only the newest keeps the Tab key to itself. */
const tabTrapStack: symbol[] = []

/** The back handler of a surface that may not close now: the key is taken and nothing happens. */
export function noop(): void {}

/**
 * What every modal surface does while open: it takes the focus and gives it back, closes on back and
 * Escape before anything below it, counts as busy, and keeps the Tab key inside.
 */
export function useModalFocusTrap(
  open: boolean,
  panel: RefObject<HTMLElement | null>,
  onBack: () => void,
  enabled = true,
): void {
  const opener = useRef<Element | null>(null)
  const back = useEffectEvent(onBack)

  // Before the panel exists: a field in it may take the focus as soon as it does.
  useLayoutEffect(() => {
    if (open) opener.current = document.activeElement
  }, [open])

  useEffect(() => {
    if (!open || !enabled) return
    if (!panel.current?.contains(document.activeElement)) panel.current?.focus({ preventScroll: true })
    return () => {
      const element = opener.current
      if (element instanceof HTMLElement && element.isConnected) element.focus({ preventScroll: true })
    }
  }, [open, enabled, panel])

  useEffect(() => {
    if (!open) return
    return pushBackHandler(() => {
      back()
      return true
    })
  }, [open])

  useEffect(() => {
    if (!open) return
    beginBusy()
    return () => endBusy()
  }, [open])

  useEffect(() => {
    if (!open) return
    const token = Symbol('qc-modal-tab-trap')
    tabTrapStack.push(token)
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !isComposing(event)) {
        event.preventDefault()
        event.stopImmediatePropagation()
        runBackHandler()
      } else if (event.key === 'Tab' && tabTrapStack.at(-1) === token && panel.current) {
        keepTabInside(event, panel.current)
      }
    }
    window.addEventListener('keydown', onKeyDown)
    return () => {
      window.removeEventListener('keydown', onKeyDown)
      tabTrapStack.splice(tabTrapStack.lastIndexOf(token), 1)
    }
  }, [open, panel])
}

function keepTabInside(event: KeyboardEvent, panel: HTMLElement): void {
  const stops = [...panel.querySelectorAll<HTMLElement>(FOCUSABLE_SELECTOR)].filter(takesTab)
  const first = stops[0]
  const last = stops.at(-1)
  const current = document.activeElement
  let target: HTMLElement | undefined
  if (!panel.contains(current)) target = first
  else if (event.shiftKey && (current === first || current === panel)) target = last
  else if (!event.shiftKey && current === last) target = first
  else if (first) return
  event.preventDefault()
  target?.focus()
}

// Hidden file inputs and the resting options of a radio group match the selector and take no Tab.
function takesTab(element: HTMLElement): boolean {
  return element.tabIndex >= 0 && element.checkVisibility?.() !== false
}
