import type { AdminRoleCard, RoleCardQuery, RoleCardStatus } from '../../../../core/api/types'

export interface CardFilter {
  /** Trimmed. */
  readonly search: string
  /** Empty for all. */
  readonly status: '' | RoleCardStatus
}

export const NO_CARD_FILTER: CardFilter = { search: '', status: '' }

/** What the backend is asked; nothing that is not filtered by. */
export const cardQueryOf = ({ search, status }: CardFilter): RoleCardQuery => ({
  ...(search && { q: search }),
  ...(status && { status }),
})

/** Whether a row of an older query may stay in sight while the new ones are awaited. */
export const matchesQuery =
  ({ q = '', status }: RoleCardQuery) =>
  (card: Pick<AdminRoleCard, 'name' | 'intro' | 'status'>): boolean =>
    (!status || card.status === status) &&
    [card.name, card.intro ?? ''].some(text => text.toLowerCase().includes(q.toLowerCase()))
