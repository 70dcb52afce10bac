import type { ComponentProps } from 'react'
import { classes } from './classes'
import './hero.css'
import { River } from './River'

/** The one sheet of slate on a page, for what the user owns. */
export function Hero({ className, children, ...rest }: ComponentProps<'section'>) {
  return (
    <section {...rest} className={classes('qc-hero', className)}>
      <River x="76%" />
      {children}
    </section>
  )
}

/** A formatted amount: the whole yuan large, sign and decimals small. */
export function Amount({ children }: { children: string }) {
  const [, sign = '', whole = children, decimals = ''] = children.match(/^([^\d]*)([\d,]+)(.*)$/) ?? []
  return (
    <strong className="qc-amount">
      {sign && <i>{sign}</i>}
      {whole}
      {decimals && <small>{decimals}</small>}
    </strong>
  )
}
