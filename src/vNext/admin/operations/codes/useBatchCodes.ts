import { useCallback, useEffect, useState } from 'react'
import type { RechargeCode } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { type ApiError, toApiError } from '../../../core/errors'
import { useDoubt } from '../../../shell/kit/data/doubt'
import { useKept } from '../../../shell/kit/data/useKept'

export type BatchCodes =
  | { readonly status: 'loading' }
  | { readonly status: 'ready'; readonly codes: readonly RechargeCode[] }
  | { readonly status: 'failed'; readonly error: ApiError }

const NONE: ReadonlyMap<string, BatchCodes> = new Map()

/**
 * The one batch that is unfolded, and the codes of those that were. `refresh` folds it and forgets them;
 * `keep` is the name under which the page remembers which one it was.
 */
export function useBatchCodes(refresh: number, keep: string) {
  const api = useApi()
  const [openId, setOpenId] = useKept(keep, '')
  const [held, setHeld] = useState(NONE)
  const [seenRefresh, setSeenRefresh] = useState(refresh)
  if (seenRefresh !== refresh) {
    setSeenRefresh(refresh)
    setOpenId('')
    setHeld(NONE)
  }

  const load = useCallback(
    async (batchId: string) => {
      const put = (codes: BatchCodes) => setHeld(now => new Map(now).set(batchId, codes))
      // What is there stays in sight while it is read again.
      setHeld(now =>
        now.get(batchId)?.status === 'ready' ? now : new Map(now).set(batchId, { status: 'loading' }),
      )
      try {
        const { items } = await api.admin.rechargeCodeBatchCodes(batchId)
        put({ status: 'ready', codes: items })
      } catch (error) {
        put({ status: 'failed', error: toApiError(error) })
      }
    },
    [api],
  )

  useDoubt(() => {
    if (openId) void load(openId)
  })

  const isMissing = openId !== '' && !held.has(openId)
  useEffect(() => {
    if (isMissing) void load(openId)
  }, [isMissing, openId, load])

  const toggle = useCallback(
    (batchId: string) => {
      setOpenId(now => (now === batchId ? '' : batchId))
      // A failure is worth another try.
      setHeld(now => new Map([...now].filter(([, { status }]) => status !== 'failed')))
    },
    [setOpenId],
  )
  return { openId, toggle, load, codes: held.get(openId) ?? LOADING }
}

const LOADING: BatchCodes = { status: 'loading' }
