import { useMemo } from 'react'
import { useKept } from '../../../shell/kit/data/useKept'
import type { RouteQuery } from '../../../shell/kit/routing/route'
import { useHashRoute } from '../../../shell/kit/routing/useHashRoute'
import type { UsageSourceFilter, UsageStatusFilter } from './usageTexts'

/** Whose records are listed: one user's, or those of all whom a search finds. */
interface Person {
  readonly userId: string
  readonly query: string
}

interface UserSearch {
  /** What the address asked for: when that changes, it holds again. */
  readonly asked: string
  readonly text: string
  readonly person: Person
}

function searchAskedFor(query: RouteQuery): UserSearch {
  const userId = query.get('userId')?.trim() ?? ''
  const text = userId ? '' : (query.get('user') ?? '')
  return { asked: JSON.stringify([userId, text]), text, person: { userId, query: text.trim() } }
}

interface Kind {
  readonly status: UsageStatusFilter
  readonly source: UsageSourceFilter
}

const ALL_KINDS: Kind = { status: '', source: '' }

/** Which records the page lists, and how the staff changes that. */
export function useUsageFilter() {
  const { query } = useHashRoute()
  const asked = useMemo(() => searchAskedFor(query), [query])
  const [kept, setKept] = useKept('user', asked)
  const [kind, setKind] = useKept('kind', ALL_KINDS)
  const { text, person } = kept.asked === asked.asked ? kept : asked
  const change = (next: Partial<UserSearch>) =>
    setKept(now => ({ ...(now.asked === asked.asked ? now : asked), ...next }))

  return {
    text,
    person,
    kind,
    setText: (text: string) => change({ text }),
    find: (wanted: string) => {
      // Words that were never searched for can be cleared without loading the list anew, or losing its one user.
      const isTakenBack = wanted !== text && person.query === ''
      if (!isTakenBack) change({ person: { userId: '', query: wanted.trim() } })
    },
    showAll: () => change({ text: '', person: { userId: '', query: '' } }),
    setKind: (next: Partial<Kind>) => setKind(now => ({ ...now, ...next })),
  }
}
