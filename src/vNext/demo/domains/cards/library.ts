import type { AdminRoleCardPage, RoleCardQuery, RoleCardType } from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import { cardCursor, compareCardsForPaging, parseCardCursor } from '../../engine/paging'
import { isChosen, textSearch } from '../../shared/filters'
import type { DemoState, StoredCard } from '../../state/types'
import { adminCardView } from './views'

const DEFAULT_SIZE = 50
const MAX_SIZE = 200

const pageSize = (limit = DEFAULT_SIZE) =>
  Number.isInteger(limit) && limit >= 1 ? Math.min(limit, MAX_SIZE) : DEFAULT_SIZE

function isAfter(cursor: string): (card: StoredCard) => boolean {
  const position = parseCardCursor(cursor)
  if (!position) throw refusal(400, 'INVALID_CURSOR', 'cursor 无效或已过期，请回第一页重新加载')
  return card => compareCardsForPaging(card, position) > 0
}

/** Every card there is, published or not, in the order of the halls. */
export function cardPage(
  state: DemoState,
  type: RoleCardType | undefined,
  { cursor, limit, q, status }: RoleCardQuery = {},
): AdminRoleCardPage {
  const matches = textSearch(q)
  const found = state.roleplay.cards
    .filter(card => isChosen(type, card.type) && isChosen(status, card.status) && matches(card.name))
    .sort(compareCardsForPaging)
  const rest = cursor ? found.filter(isAfter(cursor)) : found
  const cards = rest.slice(0, pageSize(limit))
  const last = cards.at(-1)
  return {
    items: cards.map(card => adminCardView(state, card)),
    nextCursor: last && rest.length > cards.length ? cardCursor(last) : null,
    total: found.length,
  }
}
