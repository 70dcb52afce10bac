import { useEffect, useState } from 'react'
import type { Conversation, Divination, DivinationKind } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { loadRoleplayCard, playedCardId } from '../roleplayCard'

export interface DivinationState {
  /** Null where nothing is divined. */
  readonly kind: DivinationKind | null
  /** The models that the card allows; empty allows every model. */
  readonly allowedModels: readonly string[]
  readonly snapshot: Divination | null
  readonly loading: boolean
  /** Whether it is known what kind of conversation this is. */
  readonly resolved: boolean
}

interface CardInfo {
  readonly cardId: string
  readonly kind: DivinationKind | null
  readonly allowedModels: readonly string[]
}

interface Chart {
  readonly conversationId: string
  readonly snapshot: Divination | null
}

const NO_DIVINATION_STATE = { kind: null, allowedModels: [], snapshot: null, loading: false } as const

/**
 * The chart of a divination. It is asked for again with every new `refreshKey`, and the one on screen
 * stays until the answer is there.
 */
export function useDivinationSnapshot(
  conversation: Pick<Conversation, 'id' | 'kind' | 'characterId'> | null | undefined,
  refreshKey: number,
): DivinationState {
  const cardId = playedCardId(conversation)
  const info = useCardInfo(cardId)
  const kind = info?.kind ?? null
  const conversationId = (kind && conversation?.id) || null
  const chart = useChart(conversationId, refreshKey)

  if (!info || !kind) return { ...NO_DIVINATION_STATE, resolved: !cardId || info !== null }
  return {
    kind,
    allowedModels: info.allowedModels,
    snapshot: chart?.snapshot ?? null,
    loading: conversationId !== null && chart === null,
    resolved: true,
  }
}

/** Null until the card is known. A card that cannot be loaded divines nothing. */
function useCardInfo(cardId: string | null): CardInfo | null {
  const api = useApi()
  const [info, setInfo] = useState<CardInfo | null>(null)
  useEffect(() => {
    if (!cardId) return
    let isCurrent = true
    // One request for the card: what it is and what it allows must not become known one after the other.
    const load = loadRoleplayCard(api, cardId)
    // A failure that is still remembered must not cost a reading its chart.
    const known = 'hit' in load ? (load.hit ?? api.roleplay.detail(cardId).catch(() => null)) : load.pending
    void Promise.resolve(known).then(card => {
      if (!isCurrent) return
      setInfo({ cardId, kind: card?.divinationKind ?? null, allowedModels: card?.allowedModels ?? [] })
    })
    return () => {
      isCurrent = false
    }
  }, [api, cardId])
  return info?.cardId === cardId ? info : null
}

/** Null until the first answer for this conversation. */
function useChart(conversationId: string | null, refreshKey: number): Chart | null {
  const api = useApi()
  const [chart, setChart] = useState<Chart | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: every finished reply may have drawn anew
  useEffect(() => {
    if (!conversationId) return
    let isCurrent = true
    const settle = (next: (previous: Chart | null) => Chart) => {
      if (isCurrent) setChart(next)
    }
    api.roleplay.divination(conversationId).then(
      snapshot => settle(() => ({ conversationId, snapshot })),
      // The chart on screen stays; the next finished reply asks again.
      () =>
        settle(previous =>
          previous?.conversationId === conversationId ? previous : { conversationId, snapshot: null },
        ),
    )
    return () => {
      isCurrent = false
    }
  }, [api, conversationId, refreshKey])
  return chart?.conversationId === conversationId ? chart : null
}
