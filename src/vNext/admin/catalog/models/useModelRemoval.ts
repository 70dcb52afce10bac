import { useRef, useState } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { toApiError, wasAnswered } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'

interface ModelRemovalOptions {
  readonly reloadList: () => void
  readonly reloadGroups: () => void
}

/** Deletes models for good, after a question that stays open until it has worked. */
export function useModelRemoval({ reloadList, reloadGroups }: ModelRemovalOptions) {
  const api = useApi()
  const toast = useToast()
  const [doomed, setDoomed] = useState<AdminModel | null>(null)
  /** The model whose deletion had no answer: if it is gone, that has worked. */
  const unanswered = useRef<string | null>(null)
  const action = useAction({
    send: async ({ id }: AdminModel) => {
      try {
        await api.admin.deleteModel(id)
      } catch (failure) {
        const error = toApiError(failure)
        if (error.status === 404 && unanswered.current === id) return
        if (!wasAnswered(error)) unanswered.current = id
        throw error
      }
    },
    targetOf: ({ id }) => id,
    scope: doomed,
    inline: true,
    isRepeatable: true,
    onDone: (_, { displayName: name }) => {
      toast(translate('已删除「{name}」', { name }))
      setDoomed(null)
      reloadList()
      reloadGroups()
    },
    onFail: ({ status }) => {
      // A colleague was faster.
      if (status === 404) reloadList()
      return false
    },
  })
  return {
    busyTarget: action.busyTarget,
    busy: action.busy,
    error: action.error,
    /** The model that is asked about. */
    doomed,
    press: setDoomed,
    cancel: () => setDoomed(null),
    confirm: () => doomed && action.run(doomed),
  }
}

export type ModelRemoval = ReturnType<typeof useModelRemoval>
