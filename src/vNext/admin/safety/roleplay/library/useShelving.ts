import { useState } from 'react'
import type { AdminRoleCard } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { wasAnswered } from '../../../../core/errors'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { doneIfGone } from '../../../../shell/kit/data/doneIfGone'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useToast } from '../../../../shell/kit/ui'
import type { Removal } from './cardQuestions'
import type { Selection } from './selection'
import type { useCardList } from './useCardList'

interface AskedRemoval {
  readonly removal: Removal
  readonly card: AdminRoleCard
}

/** Puts a single card on the shelf, takes it off or deletes it; the last two are asked about first. */
export function useShelving(
  list: Pick<ReturnType<typeof useCardList>, 'replace' | 'remove'>,
  selection: Selection,
) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [asked, setAsked] = useState<AskedRemoval | null>(null)
  // While one card goes on the shelf, another may be asked about: that question stays.
  const close = (removal: Removal) => setAsked(now => (now?.removal === removal ? null : now))

  const turn = useAction({
    send: ({ id, status }: AdminRoleCard) =>
      api.admin.updateRoleplayCard(id, { status: status === 'published' ? 'hidden' : 'published' }),
    targetOf: ({ id }) => id,
    onDone: (changed, card) => {
      close('hide')
      toast(t(card.status === 'published' ? '已下架' : '已上架'))
      list.replace({ ...card, ...changed })
    },
    onFail: () => {
      close('hide')
      return false
    },
  })
  const remove = useAction({
    send: ({ id }: AdminRoleCard) => api.admin.deleteRoleplayCard(id).catch(doneIfGone),
    onDone: (_, { id }) => {
      close('delete')
      toast(t('已删除'))
      list.remove(id)
      selection.set([id], false)
    },
    onFail: (error, { id }) => {
      close('delete')
      // It may be gone, and could not be unticked then.
      if (!wasAnswered(error)) selection.set([id], false)
      return false
    },
  })

  const action = asked?.removal === 'delete' ? remove : turn
  return {
    asked,
    ask: setAsked,
    isPending: action.busy,
    confirm: () => asked && action.run(asked.card),
    publish: turn.run,
    /** The card whose shelf is being changed. */
    turningId: turn.busyTarget,
  }
}
