import { useCallback, useEffect, useState } from 'react'
import type { RoleplayApi } from '../../core/api/QichuanApi'
import type { RoleCard } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { toApiError, wasAnswered } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { forgetWithUser } from '../../core/userMemory'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useToast } from '../../shell/kit/ui'

/** How a card stands with the readers; the two counts of it that a heart changes. */
export interface CardFavor {
  readonly favorited: boolean
  readonly favoriteCount: number
}

export type FavoredCard = Pick<RoleCard, 'id'> & Partial<CardFavor>

/** What the user wants of the cards whose request is on its way: a list that comes meanwhile may be older. */
const wanted = new Map<string, CardFavor>()
forgetWithUser(() => wanted.clear())

/** The halls that are open: the one that was tapped in may be left before the answer comes. */
const halls = new Set<(cardId: string, favor: CardFavor) => void>()
const showEverywhere = (cardId: string, favor: CardFavor) => {
  for (const show of halls) show(cardId, favor)
}

/** Hearts that answer at once. `merge` lays over a list what was tapped here. */
export function useCardFavorites() {
  const api = useApi()
  const { store } = useSession()
  const { t } = useI18n()
  const toast = useToast()
  const [changes, setChanges] = useState<ReadonlyMap<string, CardFavor>>(() => new Map(wanted))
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

  useEffect(() => {
    const show = (cardId: string, favor: CardFavor) => setChanges(now => new Map(now).set(cardId, favor))
    halls.add(show)
    return () => void halls.delete(show)
  }, [])

  /** One request at a time for each card, until the last tap has been sent. */
  const settle = useCallback(
    async (cardId: string, before: CardFavor) => {
      const userId = store.getUser()?.id
      const isSameUser = () => store.getUser()?.id === userId
      const { api } = latest.current
      let known = before
      let sent: boolean | null = null
      try {
        for (let wish = wanted.get(cardId); wish && wish.favorited !== sent; wish = wanted.get(cardId)) {
          sent = wish.favorited
          known = await setFavorite(api.roleplay, cardId, sent)
        }
      } catch {
        if (isSameUser()) latest.current.toast(latest.current.t('收藏失败，请重试'))
      }
      if (!isSameUser()) return
      wanted.delete(cardId)
      showEverywhere(cardId, known)
    },
    [store, latest],
  )

  const toggle = useCallback(
    (card: FavoredCard) => {
      const { favorited = false, favoriteCount = 0 } = card
      const isOn = !favorited
      const next = { favorited: isOn, favoriteCount: Math.max(0, favoriteCount + (isOn ? 1 : -1)) }
      const isRunning = wanted.has(card.id)
      wanted.set(card.id, next)
      showEverywhere(card.id, next)
      if (!isRunning) void settle(card.id, { favorited, favoriteCount })
    },
    [settle],
  )
  return { merge, toggle }
}

/** How the card stands afterwards. Where no answer came, the card itself tells whether the wish has arrived. */
async function setFavorite(roleplay: RoleplayApi, cardId: string, isOn: boolean): Promise<CardFavor> {
  try {
    return await roleplay.favorite(cardId, isOn)
  } catch (failure) {
    if (wasAnswered(toApiError(failure))) throw failure
    const { favorited, favoriteCount } = await roleplay.detail(cardId)
    if (favorited !== isOn) throw failure
    return { favorited, favoriteCount }
  }
}
