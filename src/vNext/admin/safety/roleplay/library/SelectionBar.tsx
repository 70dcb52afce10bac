import { useContext, useState } from 'react'
import type { AdminRoleCard, RoleCardBatchAction } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { wasAnswered } from '../../../../core/errors'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useAction } from '../../../../shell/kit/data/useAction'
import { Button, ConfirmDialog, useToast } from '../../../../shell/kit/ui'
import { batchQuestion, isHallEntry, type Removal, type SelectedCards } from './cardQuestions'
import { SelectionContext, useSelectedIds } from './selection'

/** Results with numbers take longer to read. */
export const RESULT_TOAST_MS = 4000

const ACTION_WORDS = {
  publish: '上架',
  hide: '下架',
  delete: '删除',
} as const satisfies Record<RoleCardBatchAction, string>

interface Batch {
  readonly ids: string[]
  readonly action: RoleCardBatchAction
}

interface SelectionBarProps extends Pick<SelectedCards, 'total' | 'hasMore'> {
  readonly cards: readonly AdminRoleCard[]
  readonly onDone: () => void
}

/**
 * What can be done with all ticked cards. It floats at the foot of the page, wherever the list is scrolled: no
 * row moves when it comes.
 */
export function SelectionBar({ cards, total, hasMore, onDone }: SelectionBarProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const selection = useContext(SelectionContext)
  const ids = useSelectedIds(selection)
  const [asked, setAsked] = useState<Removal | null>(null)
  const batch = useAction({
    send: async ({ ids, action }: Batch) => {
      const results = await api.admin.batchRoleplayCards(ids, action)
      const done = results.filter(({ ok }) => ok).length
      const failed = results.length - done
      // Also to those who look at other cards meanwhile.
      toast(
        failed === 0
          ? t('{n} 项已{op}', { n: done, op: t(ACTION_WORDS[action]) })
          : t('{n} 项成功，{m} 项失败', { n: done, m: failed }),
        RESULT_TOAST_MS,
      )
    },
    onDone: (_, { ids }) => {
      selection.set(ids, false)
      onDone()
    },
    onFail: (error, { ids, action }) => {
      // They may be gone: what is left of them stands in the list, which is read again.
      if (action === 'delete' && !wasAnswered(error)) selection.set(ids, false)
      return false
    },
    isRepeatable: true,
  })
  const run = (action: RoleCardBatchAction) => batch.run({ ids: [...ids], action })
  const count = ids.size
  if (count === 0 && asked) setAsked(null)
  const entryCount = asked ? cards.filter(card => ids.has(card.id) && isHallEntry(card)).length : 0
  const question = asked && batchQuestion(asked, { count, entryCount, total, hasMore })

  return (
    <>
      {count > 0 && (
        <div className="qc-rp-selected" role="toolbar" aria-label={t('批量操作')}>
          <b>{t('已选 {n} 项', { n: count })}</b>
          <Button small disabled={batch.busy} onClick={() => run('publish')}>
            {t('批量上架')}
          </Button>
          <Button small disabled={batch.busy} onClick={() => setAsked('hide')}>
            {t('批量下架')}
          </Button>
          <Button small disabled={batch.busy} variant="text-danger" onClick={() => setAsked('delete')}>
            {t('批量删除')}
          </Button>
          <Button small disabled={batch.busy} variant="text" onClick={() => selection.replace([])}>
            {t('取消选择')}
          </Button>
        </div>
      )}
      <ConfirmDialog
        open={question !== null}
        title={question?.title ?? ''}
        message={question?.message ?? ''}
        confirmText={ACTION_WORDS[asked ?? 'hide']}
        danger={asked === 'delete'}
        onConfirm={() => {
          setAsked(null)
          if (asked) run(asked)
        }}
        onCancel={() => setAsked(null)}
      />
    </>
  )
}
