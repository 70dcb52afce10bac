import type { AuditEntry } from '../../../core/api/types'
import { cutText } from '../../../core/cutText'
import { translate } from '../../../core/i18n/translate'
import { isRecord } from '../../../core/isRecord'
import { formatMoney, NO_VALUE } from '../../../shell/kit/format'

const MAX_SUMMARY = 160

type Details = Readonly<Record<string, unknown>>

export const hasDetails = (metadata: AuditEntry['metadata'] | undefined): metadata is Details =>
  isRecord(metadata) && Object.keys(metadata).length > 0

/** What an action was about, on a line or two. */
export function summarizeAuditMetadata(metadata: AuditEntry['metadata'] | undefined): string {
  if (!hasDetails(metadata)) return NO_VALUE
  const summary = Object.entries(metadata).map(describe).join(' · ')
  const cut = cutText(summary, MAX_SUMMARY)
  return cut === summary ? summary : `${cut}…`
}

function describe([name, value]: readonly [string, unknown]): string {
  if (name === 'amountMicrounits' && typeof value === 'number') {
    return translate('金额={amount}', { amount: formatMoney(value) })
  }
  if (name === 'changes' && isRecord(value)) return Object.entries(value).map(describeChange).join(' · ')
  return `${name}=${plainText(value)}`
}

function describeChange([field, change]: readonly [string, unknown]): string {
  const { from, to } = isRecord(change) ? change : {}
  const side = (value: unknown) => {
    if (value === null || value === undefined) return translate('空')
    return typeof value === 'number' && field.endsWith('Microunits') ? formatMoney(value) : plainText(value)
  }
  return `${field} ${side(from)}→${side(to)}`
}

const plainText = (value: unknown): string => (typeof value === 'string' ? value : JSON.stringify(value))
