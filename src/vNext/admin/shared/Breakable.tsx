import { Fragment } from 'react'

/** A long code that may break behind its dots and lines; copied, it is still the same. */
export function Breakable({ text }: { readonly text: string }) {
  return Array.from(text.matchAll(/[^._/]+[._/]*|[._/]+/g), ({ 0: piece, index }) => (
    <Fragment key={index}>
      {piece}
      <wbr />
    </Fragment>
  ))
}
