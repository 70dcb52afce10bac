import type { ComponentProps, MouseEvent } from 'react'
import { openOutsidePage } from '../../shell/kit/update/openPage'
import { nodeText } from './nodeText'

const WEB = /^https?:/i
const LINK_SCHEME = /^(?:https?|mailto|tel|sms):/i
const FOOTNOTE_PREFIX = '#user-content-'
const CITATION = /^\[(\d+)\]$/

/** The address, unless it names a scheme that is not expected here: one of them runs script. */
export function safeAddress(address: string | undefined, expected: RegExp): string | undefined {
  const trimmed = address?.trim() ?? ''
  const namesScheme = /^[^/?#]*:/.test(trimmed)
  return trimmed && (!namesScheme || expected.test(trimmed)) ? trimmed : undefined
}

export function AnswerLink({ href, title, id, children, 'aria-label': label }: ComponentProps<'a'>) {
  const address = safeAddress(href, LINK_SCHEME)
  if (!address) return <span title={title}>{children}</span>
  if (address.startsWith(FOOTNOTE_PREFIX)) {
    return (
      <a href={address} id={id} className="qc-md-note" aria-label={label} onClick={goToFootnote}>
        {children}
      </a>
    )
  }
  const citation = CITATION.exec(nodeText(children))?.[1]
  return (
    <a
      href={address}
      title={title}
      className={citation && 'qc-cite'}
      target="_blank"
      rel="noopener noreferrer"
      onClick={WEB.test(address) ? openOutside : undefined}
    >
      {citation ? <CitationMark number={citation} /> : children}
    </a>
  )
}

/** Seen as a bare number, copied and read aloud with its brackets. */
function CitationMark({ number }: { number: string }) {
  return (
    <>
      <span>[</span>
      {number}
      <span>]</span>
    </>
  )
}

/** Links in a diagram open like all others. Answers whether one was pressed. */
export function followDrawnLink(event: MouseEvent): boolean {
  const link = event.target instanceof Element ? event.target.closest('a') : null
  if (!link) return false
  const address = link.getAttribute('href') ?? link.getAttribute('xlink:href') ?? ''
  if (safeAddress(address, LINK_SCHEME) && !WEB.test(address)) return true
  event.preventDefault()
  if (WEB.test(address)) void openOutsidePage(address)
  return true
}

function openOutside(event: MouseEvent<HTMLAnchorElement>): void {
  event.preventDefault()
  void openOutsidePage(event.currentTarget.href)
}

/** The address bar belongs to the app's own pages, and several answers may have a footnote of one name. */
function goToFootnote(event: MouseEvent<HTMLAnchorElement>): void {
  event.preventDefault()
  const id = decodeURIComponent(event.currentTarget.hash.slice(1))
  const answer = event.currentTarget.closest('.md-body')
  answer?.querySelector(`#${CSS.escape(id)}`)?.scrollIntoView({ block: 'center', behavior: 'smooth' })
}
