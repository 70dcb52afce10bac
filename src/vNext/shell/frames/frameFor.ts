import { routeInfo, type WideFrame } from '../kit/routing/routeInfo'

/** What stands around the page of a path, or null where the page brings its own frame. */
export function frameFor(
  path: string,
  { isWide, isNative }: { readonly isWide: boolean; readonly isNative: boolean },
): WideFrame | null {
  const frame = routeInfo(path)?.frame ?? null
  if (!frame) return null
  const hasRoom = isWide || (frame.layout === 'console' && frame.always)
  return hasRoom && !isNative ? frame : { layout: 'phone' }
}
