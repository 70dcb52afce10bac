import { Fragment, type ReactNode } from 'react'

const EMPHASIS = /\*([^*\r\n]+)\*/

/** What stands between single asterisks is acted, not said. */
export function renderRoleplayEmphasis(text: string): ReactNode {
  // With a group in its pattern, `split` gives the emphasised runs at every odd place.
  const runs = text.split(EMPHASIS)
  if (runs.length === 1) return text
  return runs.map((run, place) =>
    // biome-ignore lint/suspicious/noArrayIndexKey: the runs of a text have nothing but their places.
    place % 2 === 1 ? <em key={place}>{run}</em> : <Fragment key={place}>{run}</Fragment>,
  )
}
