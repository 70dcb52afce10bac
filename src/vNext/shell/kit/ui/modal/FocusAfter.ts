import { useEffect } from 'react'

/** Lists that look after the focus themselves come first. */
const PATIENCE_MS = 150
const TURNS = ['focusin', 'pointerdown']

/** A control, and where it stood: its place in each element around it, from the inside out. */
interface Held {
  readonly control: HTMLElement
  readonly places: readonly { readonly parent: Element; readonly index: number }[]
}

/**
 * What a question was about may be gone once it is answered, or soon after, and with it the control that led to the
 * question: the focus then goes to what has taken its place. Stands before the surface, which takes the focus.
 */
export function FocusAfter({ open }: { readonly open: boolean }): null {
  useEffect(() => {
    const held = open && holdFocused()
    return held ? () => returnFocus(held) : undefined
  }, [open])
  return null
}

function holdFocused(): Held | null {
  const control = document.activeElement
  const page = control?.closest('.qc-screen, [role="dialog"]')
  if (!(control instanceof HTMLElement) || !page) return null
  const places: Held['places'][number][] = []
  for (let child: Element = control; child !== page && child.parentElement; child = child.parentElement) {
    places.push({ parent: child.parentElement, index: [...child.parentElement.children].indexOf(child) })
  }
  return { control, places }
}

function returnFocus({ control, places }: Held): void {
  const { ownerDocument } = control
  let timer: ReturnType<typeof setTimeout>
  const settleSoon = () => {
    clearTimeout(timer)
    timer = setTimeout(settle, PATIENCE_MS)
  }
  const settle = () => {
    if (ownerDocument.activeElement === control) return
    stop()
    const target = control.isConnected ? control : successorAt(places)
    if (target && target.tabIndex < 0) {
      // A row takes the focus without being a stop for the Tab key, which goes on to its first control.
      target.tabIndex = -1
      // The card around it would cut off a ring outside.
      target.style.outlineOffset = '-2px'
    }
    target?.focus({ preventScroll: true })
  }
  const removals = new MutationObserver(() => {
    if (!control.isConnected) settleSoon()
  })
  /** The user has turned to something else, or somebody has seen to the focus. */
  const goOn = ({ target }: Event) => {
    if (target !== control) stop()
  }
  const stop = () => {
    clearTimeout(timer)
    removals.disconnect()
    for (const type of TURNS) ownerDocument.removeEventListener(type, goOn, true)
  }
  for (const type of TURNS) ownerDocument.addEventListener(type, goOn, true)
  removals.observe(ownerDocument.body, { childList: true, subtree: true })
  settleSoon()
}

/** What has moved up, or else what stood before. */
function successorAt(places: Held['places']): HTMLElement | undefined {
  const place = places.find(({ parent }) => parent.isConnected)
  if (!place) return undefined
  const others = [...place.parent.querySelectorAll<HTMLElement>(':scope > *')]
  const isShown = ({ hidden }: HTMLElement) => !hidden
  return others.slice(place.index).find(isShown) ?? others.slice(0, place.index).findLast(isShown)
}
