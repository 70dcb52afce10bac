import { useEffect, useState } from 'react'
import type { QichuanApi } from '../core/api/QichuanApi'
import type { Conversation, RoleCard } from '../core/api/types'
import { useApi } from '../core/contexts'
import { forgetWithUser } from '../core/userMemory'

const ROLEPLAY_CARD_TTL_MS = 300_000

interface CachedCard {
  /** Null after a failed load, which is remembered like a card. */
  readonly card: RoleCard | null
  readonly at: number
}

const cards = new Map<string, CachedCard>()
const loading = new Map<string, Promise<RoleCard | null>>()
forgetWithUser(() => {
  cards.clear()
  loading.clear()
})

type CardLoad = { readonly hit: RoleCard | null } | { readonly pending: Promise<RoleCard | null> }

/** The card known for less than five minutes, or the one request that all callers wait for. */
export function loadRoleplayCard(api: QichuanApi, cardId: string): CardLoad {
  const cached = freshCard(cardId)
  if (cached) return { hit: cached.card }
  const running = loading.get(cardId)
  if (running) return { pending: running }
  const pending: Promise<RoleCard | null> = api.roleplay
    .detail(cardId)
    .catch(() => null)
    .then(card => {
      // An answer for a user who has left meanwhile is not kept.
      if (loading.get(cardId) === pending) {
        cards.set(cardId, { card, at: Date.now() })
        loading.delete(cardId)
      }
      return card
    })
  loading.set(cardId, pending)
  return { pending }
}

/** The card that a role-play conversation plays; null while it loads and for other conversations. */
export function useRoleplayCard(
  conversation: Pick<Conversation, 'kind' | 'characterId'> | null | undefined,
): RoleCard | null {
  const api = useApi()
  const cardId = playedCardId(conversation)
  const [loaded, setLoaded] = useState<{ readonly id: string; readonly card: RoleCard | null } | null>(null)

  useEffect(() => {
    if (!cardId) return
    const load = loadRoleplayCard(api, cardId)
    if ('hit' in load) {
      setLoaded({ id: cardId, card: load.hit })
      return
    }
    let isCurrent = true
    void load.pending.then(card => {
      if (isCurrent) setLoaded({ id: cardId, card })
    })
    return () => {
      isCurrent = false
    }
  }, [api, cardId])

  if (!cardId) return null
  return loaded?.id === cardId ? loaded.card : (freshCard(cardId)?.card ?? null)
}

export function playedCardId(
  conversation: Pick<Conversation, 'kind' | 'characterId'> | null | undefined,
): string | null {
  return (conversation?.kind === 'roleplay' && conversation.characterId) || null
}

function freshCard(cardId: string): CachedCard | undefined {
  const cached = cards.get(cardId)
  return cached && Date.now() - cached.at < ROLEPLAY_CARD_TTL_MS ? cached : undefined
}
