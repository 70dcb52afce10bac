import { useCallback, useEffect, useState } from 'react'
import type { ErasurePolicy, ErasureRequest } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { toApiError, wasAnswered } from '../../../core/errors'
import { useUnfinished } from '../../../shell/kit/data/drafts'
import { useAction } from '../../../shell/kit/data/useAction'
import { useKept } from '../../../shell/kit/data/useKept'
import { useRunGuard } from '../../../shell/kit/data/useRunGuard'
import { noop } from '../../../shell/kit/ui'
import { findInPages } from '../../shared/findInPages'
import { type ErasureFilter, mergeRequests } from './erasureRules'
import { HANDLING_FORM } from './handlingForm'

const PAGE_SIZE = 30

interface Queue {
  /** What was asked for; null once nobody knows what has become of a step. */
  readonly listed: ErasureFilter | null
  readonly requests: readonly ErasureRequest[]
  readonly nextCursor: string | null
  /** Absent until the first answer. */
  readonly policy?: ErasurePolicy
}

const NOTHING: Queue = { listed: '', requests: [], nextCursor: null }

/** Something done to a request. */
export interface HandlingStep {
  /** As it was shown. */
  readonly request: ErasureRequest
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

  useUnfinished(
    HANDLING_FORM,
    queue.requests,
    ({ id }) => id,
    request => setOpenId(open => open || (request?.id ?? '')),
  )

  /** No answer came: the request itself tells whether the step was taken. */
  const lookAgain = async ({ request, onDone }: HandlingStep) => {
    // Of any status: once it was, the request is no longer among those that were asked for.
    const loadPage = (cursor?: string) => api.admin.listAccountErasure({ cursor, limit: PAGE_SIZE })
    const now = await findInPages(loadPage, request.id).catch(noop)
    setQueue(queue =>
      now ? { ...queue, requests: mergeRequests(queue.requests, [now]) } : { ...queue, listed: null },
    )
    if (now && now.status !== request.status) onDone()
  }

  const handling = useAction({
    send: async (step: HandlingStep) => {
      try {
        return await step.send()
      } catch (failure) {
        // Before anybody can take the step a second time.
        if (!wasAnswered(toApiError(failure))) await lookAgain(step)
        throw failure
      }
    },
    onDone: ({ request }, step) => {
      setQueue(now => ({ ...now, requests: mergeRequests(now.requests, [request]) }))
      // The backend has taken the step, and yet some files may have stayed.
      setError(request.lastError ?? '')
      step.onDone()
    },
    onFail: ({ message }) => {
      setError(message)
      return true
    },
  })

  return {
    ...queue,
    /**
     * Another filter was chosen, or nobody has told what became of a step, and no list has come since: there is
     * nothing that could safely be done.
     */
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
