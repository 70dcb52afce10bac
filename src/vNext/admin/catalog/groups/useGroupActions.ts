import { useMemo, useState } from 'react'
import type { AdminModelGroup } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { type Action, useAction } from '../../../shell/kit/data/useAction'
import { type RowAction, useToast } from '../../../shell/kit/ui'
import { createLatestAttempt } from '../../shared/latestAttempt'
import { usePriceGuard } from '../../shared/priceGuard'

interface Question {
  readonly kind: 'archive' | 'default'
  readonly group: AdminModelGroup
}

interface Restoration {
  readonly group: AdminModelGroup
  readonly allowBelowCost?: true
}

interface GroupActionsOptions {
  readonly edit: (group: AdminModelGroup) => void
  /** Shows at once what the backend has done. */
  readonly onChanged: (change: (group: AdminModelGroup) => AdminModelGroup) => void
}

const idOf = ({ group }: { readonly group: AdminModelGroup }) => group.id

export type GroupActions = ReturnType<typeof useGroupActions>

/** What can be done with a group in the list, and the questions that come before. */
export function useGroupActions({ edit, onChanged }: GroupActionsOptions) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [question, setQuestion] = useState<Question | null>(null)
  const restoreGuard = usePriceGuard()

  const archive = useAction({
    send: ({ group }: Question) => api.admin.archiveModelGroup(group.id),
    isRepeatable: true,
    onDone: (_, { group }) => {
      setQuestion(null)
      toast(t('分组已停用'))
      const archivedAt = new Date().toISOString()
      onChanged(known => (known.id === group.id ? { ...known, archivedAt } : known))
    },
  })
  const attempt = useMemo(() => createLatestAttempt('group-set-default'), [])
  const makeDefault = useAction({
    send: ({ group }: Question) => attempt(group.id, key => api.admin.setDefaultModelGroup(group.id, key)),
    isRepeatable: true,
    onDone: (_, { group }) => {
      setQuestion(null)
      toast(t('默认分组已切换为「{name}」', { name: t(group.name) }))
      onChanged(known => ({ ...known, isDefault: known.id === group.id }))
    },
  })
  const restore: Action<Restoration> = useAction({
    targetOf: idOf,
    isRepeatable: true,
    send: ({ group, allowBelowCost }: Restoration) =>
      allowBelowCost
        ? api.admin.restoreModelGroup(group.id, { allowBelowCost })
        : api.admin.restoreModelGroup(group.id),
    onDone: (_, { group }) => {
      restoreGuard.dismiss()
      toast(t('分组已恢复'))
      onChanged(known => (known.id === group.id ? { ...known, archivedAt: null } : known))
    },
    onFail: (error, { group }) => {
      if (error.status === 409) {
        return restoreGuard.asks(error, () => restore.run({ group, allowBelowCost: true }))
      }
      restoreGuard.dismiss()
      return false
    },
  })

  const actionsOf = (group: AdminModelGroup): RowAction[] => {
    if (group.archivedAt) {
      const isRestoring = restore.busyTarget === group.id
      return [{ label: t('恢复'), busy: isRestoring, onSelect: () => restore.run({ group }) }]
    }
    const editing = { label: t('编辑'), onSelect: () => edit(group) }
    if (group.isDefault) return [editing]
    return [
      editing,
      {
        label: t('设为默认'),
        disabled: !group.visible,
        title: group.visible ? undefined : t('隐藏中的分组不能设为默认'),
        onSelect: () => setQuestion({ kind: 'default', group }),
      },
      { label: t('停用'), danger: true, onSelect: () => setQuestion({ kind: 'archive', group }) },
    ]
  }

  return {
    actionsOf,
    question,
    isAnswering: archive.busy || makeDefault.busy,
    confirm: () => question && (question.kind === 'archive' ? archive : makeDefault).run(question),
    cancel: () => setQuestion(null),
    restoreGuard,
    isRestoring: restore.busy,
  }
}
