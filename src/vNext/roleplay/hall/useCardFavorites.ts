import { useCallback, useRef, useState } from 'react'
import type { RoleCard } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useLatest } from '../../shell/data/useLatest'
import { useToast } from '../../shell/ui'

/** How a card stands with the readers; the two counts of it that a heart changes. */
export interface CardFavor {
  readonly favorited: boolean
  readonly favoriteCount: number
}

export type FavoredCard = Pick<RoleCard, 'id'> & Partial<CardFavor>

/** Hearts that answer at once. `merge` lays over a list what was tapped here. */
export function useCardFavorites() {
  const api = useApi()
  const { store } = useSession()
  const { t } = useI18n()
  const toast = useToast()
  const [changes, setChanges] = useState<ReadonlyMap<string, CardFavor>>(new Map())
  /** What the user wants of the cards whose request is on its way. */
  const wanted = useRef(new Map<string, boolean>())
  const latest = useLatest({ api, toast, t })

  const merge = useCallback(
    <Card extends RoleCard>(cards: readonly Card[]): readonly Card[] =>
      cards.map(card => {
        const change = changes.get(card.id)
        // The others stay the same records, so that only one card is drawn anew.
        return change ? { ...card, ...change } : card
      }),
    [changes],
  )

  const show = useCallback((cardId: string, favor: CardFavor) => {
    setChanges(now => new Map(now).set(cardId, favor))
  }, [])

  /** One request at a time for each card, until the last tap has been sent. */
  const settle = useCallback(
    async (cardId: string, before: CardFavor) => {
      const userId = store.getUser()?.id
      const { api } = latest.current
      const wish = () => wanted.current.get(cardId) === true
      let known = before
      let sent: boolean | null = null
      try {
        while (sent !== wish()) {
          sent = wish()
          known = await api.roleplay.favorite(cardId, sent)
        }
      } catch {
        if (store.getUser()?.id === userId) latest.current.toast(latest.current.t('收藏失败，请重试'))
      }
      wanted.current.delete(cardId)
      show(cardId, known)
    },
    [store, latest, show],
  )

  const toggle = useCallback(
    (card: FavoredCard) => {
      const { favorited = false, favoriteCount = 0 } = card
      const isOn = !favorited
      show(card.id, { favorited: isOn, favoriteCount: Math.max(0, favoriteCount + (isOn ? 1 : -1)) })
      const isRunning = wanted.current.has(card.id)
      wanted.current.set(card.id, isOn)
      if (!isRunning) void settle(card.id, { favorited, favoriteCount })
    },
    [show, settle],
  )
  return { merge, toggle }
}
