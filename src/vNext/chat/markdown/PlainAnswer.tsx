import { Fragment } from 'react'
import './plainAnswer.css'

const BLANK_LINES = /\n(?:[^\S\n]*\n)+/

/** Paragraphs stand as far apart as in the formatted answer, so that little moves when that takes over. */
export function PlainAnswer({ content }: { content: string }) {
  return (
    <div className="md-body qc-md-plain">
      {content.split(BLANK_LINES).map((paragraph, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: paragraphs are only ever added at the end
        <Fragment key={index}>
          {index > 0 && <i />}
          {paragraph}
        </Fragment>
      ))}
    </div>
  )
}
