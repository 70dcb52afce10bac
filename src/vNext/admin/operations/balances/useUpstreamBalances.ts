import { useRef, useState } from 'react'
import type { UpstreamBalance, UpstreamBalanceInput } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { type ApiError, toApiError, wasAnswered } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { type IdempotentSubmission, reuseIdempotentAction } from '../../../core/idempotency'
import { useAction } from '../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useToast } from '../../../shell/kit/ui'
import { withRecord } from '../../shared/withRecord'

interface SourceToSave {
  /** Null for a new source. */
  readonly id: string | null
  readonly payload: UpstreamBalanceInput
}

interface Listeners {
  readonly onSaved: () => void
}

export type UpstreamBalances = ReturnType<typeof useUpstreamBalances>

/** The sources as the board knows them, and what can be done with them. */
export function useUpstreamBalances({ onSaved }: Listeners) {
  const api = useApi()
  const toast = useToast()
  const [sources, setSources] = useState<readonly UpstreamBalance[] | null>(null)
  const [refreshError, setRefreshError] = useState<ApiError | null>(null)
  const changeCount = useRef(0)
  const submission = useRef<IdempotentSubmission<SourceToSave> | null>(null)

  /** Reading the suppliers takes its time. A list that began before a change would undo it on the screen. */
  const readList = async (read: () => Promise<UpstreamBalance[]>): Promise<UpstreamBalance[]> => {
    const before = changeCount.current
    const list = await read()
    return before === changeCount.current ? list : readList(() => api.admin.upstreamBalances())
  }

  const load = useAsyncResource(() => readList(() => api.admin.upstreamBalances()), [api])
  const [loaded, setLoaded] = useState(load.data)
  if (load.data && load.data !== loaded) {
    setLoaded(load.data)
    setSources(load.data)
  }

  const change = (next: (known: readonly UpstreamBalance[]) => readonly UpstreamBalance[]) => {
    changeCount.current += 1
    if (sources) setSources(next(sources))
    // One new source must not pass for the list that could not be read.
    else load.reload()
  }

  const refresh = useAction({
    send: () => readList(() => api.admin.refreshUpstreamBalances()),
    onDone: list => {
      changeCount.current += 1
      setSources(list)
      setRefreshError(null)
      const failed = list.filter(({ kind, lastError }) => lastError && kind !== 'manual').length
      toast(failed > 0 ? translate('已刷新，{n} 个源拉取失败', { n: failed }) : translate('上游余额已刷新'))
    },
    onFail: error => {
      setRefreshError(error)
      return false
    },
  })

  const save = useAction({
    send: async (wanted: SourceToSave) => {
      const actionName = wanted.id === null ? 'bal-create' : 'bal-update'
      const fingerprint = JSON.stringify([wanted.id, wanted.payload])
      submission.current = reuseIdempotentAction(submission.current, actionName, fingerprint, () => wanted)
      const { action, input } = submission.current
      try {
        const saved = await (input.id === null
          ? api.admin.createUpstreamBalance(input.payload, action.key)
          : api.admin.updateUpstreamBalance(input.id, input.payload, action.key))
        submission.current = null
        return saved
      } catch (failure) {
        // Without an answer the source may be stored already: only the same key finds out.
        if (wasAnswered(toApiError(failure))) submission.current = null
        throw failure
      }
    },
    onDone: (saved, { id }) => {
      change(known => withRecord(known, saved))
      toast(translate(id === null ? '已添加' : '已保存'))
      onSaved()
    },
  })

  const remove = useAction({
    send: (sourceId: string, key) => api.admin.deleteUpstreamBalance(sourceId, key),
    key: { name: 'bal-delete', life: 'answer' },
    targetOf: sourceId => sourceId,
    onDone: (_, sourceId) => {
      change(known => known.filter(({ id }) => id !== sourceId))
      toast(translate('已删除'))
    },
  })

  return { load, sources, refresh, refreshError, save, remove }
}
