import type { DivinationKindMeta } from './kinds'
import './hallGate.css'
import './lamplight.css'

export interface HallGateExpansion {
  readonly el: HTMLElement
  /** From the button over the whole page. */
  readonly expand: () => void
  /** Lights up with the class `is-on`. */
  readonly emblem: HTMLElement
}

const element = (className: string, text = '') =>
  Object.assign(document.createElement('span'), { className, textContent: text })

/** Lays a hall's gate over its button, ready to open. */
export function expandHallGate(
  container: HTMLElement,
  hallButton: HTMLElement,
  { world, latin }: DivinationKindMeta,
  title: string,
): HallGateExpansion {
  const { top, left, width, height } = hallButton.getBoundingClientRect()
  const el = element('xx-door')
  el.dataset.world = world
  const place = (top: number, left: number, width: number, height: number, radius: string) =>
    Object.assign(el.style, {
      top: `${top}px`,
      left: `${left}px`,
      width: `${width}px`,
      height: `${height}px`,
      borderRadius: radius,
    })
  place(top, left, width, height, getComputedStyle(hallButton).borderRadius)

  const emblem = element('xx-door-emblem')
  emblem.append(element('xx-window'), element('xx-door-title', title), element('xx-door-latin', latin))
  el.append(emblem)
  container.append(el)
  return { el, emblem, expand: () => void place(0, 0, innerWidth, innerHeight, '0px') }
}
