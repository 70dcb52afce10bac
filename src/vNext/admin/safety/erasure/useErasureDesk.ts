import { useCallback, useEffect, useState } from 'react'
import type { ErasurePolicy, ErasureRequest } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { toApiError } from '../../../core/errors'
import { useAction } from '../../../shell/kit/data/useAction'
import { useKept } from '../../../shell/kit/data/useKept'
import { useRunGuard } from '../../../shell/kit/data/useRunGuard'
import { noop } from '../../../shell/kit/ui'
import { type ErasureFilter, mergeRequests } from './erasureRules'

const PAGE_SIZE = 30

interface Queue {
  /** What was asked for. */
  readonly listed: ErasureFilter
  readonly requests: readonly ErasureRequest[]
  readonly nextCursor: string | null
  /** Absent until the first answer. */
  readonly policy?: ErasurePolicy
}

const NOTHING: Queue = { listed: '', requests: [], nextCursor: null }

/** Something done to a request. */
export interface HandlingStep {
  readonly send: () => Promise<{ readonly request: ErasureRequest }>
  /** For what was typed, once the backend has agreed. */
  readonly onDone: () => void
}

export type ErasureDesk = ReturnType<typeof useErasureDesk>

/** The queue of erasure requests, the one that is being dealt with, and what went wrong last. */
export function useErasureDesk() {
  const api = useApi()
  const startRun = useRunGuard()
  const [status, setStatus] = useKept<ErasureFilter>('status', '')
  const [openId, setOpenId] = useKept('request', '')
  const [queue, setQueue] = useState(NOTHING)
  const [isLoading, setIsLoading] = useState(true)
  const [error, setError] = useState('')

  const load = useCallback(
    async (cursor?: string) => {
      const isWanted = startRun()
      setIsLoading(true)
      setError('')
      try {
        const query = { status: status || undefined, cursor, limit: PAGE_SIZE }
        const [{ items, nextCursor }, { policy }] = await Promise.all([
          api.admin.listAccountErasure(query),
          api.accountErasure.get(),
        ])
        if (!isWanted()) return
        setQueue(({ requests }) => ({
          listed: status,
          requests: cursor ? mergeRequests(requests, items) : items,
          nextCursor,
          policy,
        }))
        if (!cursor) setOpenId(open => (items.some(({ id }) => id === open) ? open : ''))
      } catch (failure) {
        if (isWanted()) setError(toApiError(failure).message)
      }
      if (isWanted()) setIsLoading(false)
    },
    [api, status, startRun, setOpenId],
  )
  useEffect(() => void load(), [load])

  /** Shows what has become of the requests in sight. What is open stays open, with all that was typed. */
  const lookAgain = async () => {
    const isWanted = startRun()
    // Of any status: the filter would leave out a request that has taken its step.
    const { items } = await api.admin.listAccountErasure({ limit: PAGE_SIZE })
    if (!isWanted()) return
    setQueue(now => ({
      ...now,
      requests: now.requests.map(known => items.find(({ id }) => id === known.id) ?? known),
    }))
  }

  const handling = useAction({
    send: (step: HandlingStep) => step.send(),
    onDone: ({ request }, step) => {
      setQueue(now => ({ ...now, requests: mergeRequests(now.requests, [request]) }))
      // The backend has taken the step, and yet some files may have stayed.
      setError(request.lastError ?? '')
      step.onDone()
    },
    // The step may have been taken all the same. Its failure is told already, this one adds nothing.
    onUnanswered: () => void lookAgain().catch(noop),
    onFail: ({ message }) => {
      setError(message)
      return true
    },
  })

  return {
    ...queue,
    /** The requests are those of an earlier filter: others are on their way, or did not come. */
    isOutdated: queue.listed !== status,
    status,
    openId,
    isLoading,
    isBusy: handling.busy,
    error,
    setError,
    refresh: () => void load(),
    loadMore: () => void load(queue.nextCursor ?? undefined),
    list: (status: ErasureFilter) => {
      setStatus(status)
      setOpenId('')
    },
    toggle: (id: string) => {
      setOpenId(open => (open === id ? '' : id))
      setError('')
    },
    handle: (step: HandlingStep) => {
      // A list that is on its way does not know yet what is done now.
      startRun()
      setIsLoading(false)
      setError('')
      handling.run(step)
    },
  }
}
