import { useRef, useState } from 'react'
import type { UpstreamBalance } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import type { ApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { createActionKeys } from '../../../shell/kit/data/actionKeys'
import { onlyReading } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useToast } from '../../../shell/kit/ui'
import { withRecord } from '../../shared/withRecord'

export type UpstreamBalances = ReturnType<typeof useUpstreamBalances>

/** The sources as the board knows them, and what can be done with them. */
export function useUpstreamBalances() {
  const api = useApi()
  const toast = useToast()
  const [sources, setSources] = useState<readonly UpstreamBalance[] | null>(null)
  const [refreshError, setRefreshError] = useState<ApiError | null>(null)
  const changeCount = useRef(0)
  // They outlive the editor: what is written anew after a lost answer is still the same source.
  const [saveKeys] = useState(() => ({
    create: createActionKeys('bal-create', 'unchanged'),
    update: createActionKeys('bal-update', 'unchanged'),
  }))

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
    send: () => onlyReading(readList(() => api.admin.refreshUpstreamBalances())),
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

  const remove = useAction({
    send: (sourceId: string, key) => api.admin.deleteUpstreamBalance(sourceId, key),
    key: { name: 'bal-delete', life: 'answer' },
    targetOf: sourceId => sourceId,
    onDone: (_, sourceId) => {
      change(known => known.filter(({ id }) => id !== sourceId))
      toast(translate('已删除'))
    },
  })

  const adopt = (saved: UpstreamBalance) => change(known => withRecord(known, saved))
  return { load, sources, refresh, refreshError, saveKeys, adopt, remove }
}
