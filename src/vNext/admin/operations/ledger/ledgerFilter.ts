import type { AdminLedgerQuery } from '../../../core/api/types'
import { dayEndIso, dayStartIso } from '../../../shell/kit/format'
import type { LedgerTypeFilter } from './ledgerTypes'

/** Days as date fields give them; empty for none. */
export interface Days {
  readonly start: string
  readonly end: string
}

/** What the list shows. */
export interface ListedLedger extends Days {
  readonly query: string
  /** Empty for all users. */
  readonly userId: string
  readonly type: LedgerTypeFilter
}

/** What stands in the toolbar, and what of it counts. */
export interface LedgerFilter {
  readonly text: string
  readonly days: Days
  readonly listed: ListedLedger
}

export const openedFor = (userId: string): LedgerFilter => ({
  text: '',
  days: { start: '', end: '' },
  listed: { start: '', end: '', query: '', userId, type: '' },
})

/** While a year is typed, date fields tell of the years 2, 20 and 202. */
const isTyping = ({ start, end }: Days) => start.startsWith('0') || end.startsWith('0')

export const isBackwards = (days: Days) =>
  days.start !== '' && days.end !== '' && days.start > days.end && !isTyping(days)

const isSame = (a: Days, b: Days) => a.start === b.start && a.end === b.end

/** Dates that make no sense leave the list as it was. So do those that it has: fields report them more than once. */
export function withDays(filter: LedgerFilter, days: Days): LedgerFilter {
  const isListed = isBackwards(days) || isTyping(days) || isSame(days, filter.listed)
  return { ...filter, days, listed: isListed ? filter.listed : { ...filter.listed, ...days } }
}

export const ledgerQuery = ({ query, userId, type, start, end }: ListedLedger): AdminLedgerQuery => ({
  type: type || undefined,
  query: query || undefined,
  userId: userId || undefined,
  from: dayStartIso(start) ?? undefined,
  to: dayEndIso(end) ?? undefined,
})
