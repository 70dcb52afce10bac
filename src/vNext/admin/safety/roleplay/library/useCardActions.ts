import type { AdminRoleCard, RoleCardBatchAction } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useAction } from '../../../../shell/data/useAction'
import { useToast } from '../../../../shell/ui'
import type { Selection } from './selection'
import type { useCardList } from './useCardList'

/** Results with numbers take longer to read. */
export const RESULT_TOAST_MS = 4000

const BATCH_WORDS = {
  publish: '上架',
  hide: '下架',
  delete: '删除',
} as const satisfies Record<RoleCardBatchAction, string>

interface CardActionsOptions {
  readonly list: Pick<ReturnType<typeof useCardList>, 'first' | 'replace' | 'remove'>
  readonly selection: Selection
  /** A card that was asked about has been dealt with, or not. */
  readonly onSettled: () => void
}

export function useCardActions({ list, selection, onSettled }: CardActionsOptions) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const onFail = () => {
    onSettled()
    return false
  }

  const turn = useAction({
    send: ({ id, status }: AdminRoleCard) =>
      api.admin.updateRoleplayCard(id, { status: status === 'published' ? 'hidden' : 'published' }),
    targetOf: ({ id }) => id,
    onDone: (changed, card) => {
      onSettled()
      toast(t(card.status === 'published' ? '已下架' : '已上架'))
      list.replace({ ...card, ...changed })
    },
    onFail,
  })
  const remove = useAction({
    send: ({ id }: AdminRoleCard) => api.admin.deleteRoleplayCard(id),
    onDone: (_, { id }) => {
      onSettled()
      toast(t('已删除'))
      list.remove(id)
      selection.set([id], false)
    },
    onFail,
  })
  const batch = useAction({
    send: ({ ids, action }: { readonly ids: readonly string[]; readonly action: RoleCardBatchAction }) =>
      api.admin.batchRoleplayCards([...ids], action),
    onDone: (results, { action }) => {
      const done = results.filter(({ ok }) => ok).length
      const failed = results.length - done
      toast(
        failed === 0
          ? t('{n} 项已{op}', { n: done, op: t(BATCH_WORDS[action]) })
          : t('{n} 项成功，{m} 项失败', { n: done, m: failed }),
        RESULT_TOAST_MS,
      )
      selection.clear()
      list.first.reload()
    },
  })

  return {
    turn: turn.run,
    turningId: turn.busyTarget,
    isTurning: turn.busy,
    remove: remove.run,
    isRemoving: remove.busy,
    runBatch: (action: RoleCardBatchAction) => {
      if (selection.ids.size > 0) batch.run({ ids: [...selection.ids], action })
    },
    isBatching: batch.busy,
  }
}
