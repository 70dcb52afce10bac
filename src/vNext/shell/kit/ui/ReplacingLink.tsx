import type { ComponentProps, MouseEvent } from 'react'
import { goUp, type RouteParams, replaceHash, routeHref } from '../routing/route'

interface ReplacingLinkProps extends Omit<ComponentProps<'a'>, 'href' | 'target'> {
  /** The path of the page it leads to. */
  readonly to: string
  /** What the address says besides, such as `from`. */
  readonly params?: RouteParams
  /** It leads up, to where the user may have come from. */
  readonly isUp?: boolean
}

/**
 * A link of a navigation whose pages lie side by side: the next page takes the place of the present one in the
 * browser's history. With a modifier key or another mouse button the browser follows it in its own way.
 */
export function ReplacingLink({ to, params, isUp = false, onClick, ...rest }: ReplacingLinkProps) {
  const href = routeHref(to, params)
  const follow = (event: MouseEvent<HTMLAnchorElement>) => {
    onClick?.(event)
    const isPlain = event.button === 0 && !event.metaKey && !event.ctrlKey && !event.shiftKey && !event.altKey
    if (event.defaultPrevented || !isPlain) return
    event.preventDefault()
    if (isUp) goUp(href)
    else replaceHash(href)
  }
  return <a {...rest} href={href} onClick={follow} />
}
