import { type DependencyList, useCallback, useLayoutEffect, useMemo, useState } from 'react'
import { API_ERROR_CODES, isApiError } from '../../../core/errors'
import { useDoubt } from './doubt'
import { asLoadError, type LoadError } from './loadError'
import { useDependencies } from './useDependencies'
import { useLatest } from './useLatest'
import { useRunGuard } from './useRunGuard'

type Resource<T> =
  | { readonly status: 'loading'; readonly data?: T; readonly error?: undefined }
  | { readonly status: 'ready'; readonly data: T; readonly error?: undefined }
  | { readonly status: 'error'; readonly data?: T; readonly error: LoadError }

export type AsyncResourceState<T> = Resource<T> & {
  /** Loads again; the data shown stay while it runs. */
  readonly reload: () => void
}

export interface AsyncResourceOptions<T> {
  /** After a failed reload the data of the last success stay on screen. */
  readonly keepDataOnError?: boolean
  /** How all that is shown is read again after a lost answer; without it, as it was loaded. */
  readonly readAgain?: () => Promise<T>
}

/** Runs a loader when the screen opens, when a dependency changes and on `reload`. The latest run wins. */
export function useAsyncResource<T>(
  load: () => Promise<T>,
  dependencies: DependencyList,
  { keepDataOnError = false, readAgain = load }: AsyncResourceOptions<T> = {},
): AsyncResourceState<T> {
  const [resource, setResource] = useState<Resource<T>>({ status: 'loading' })
  const [attempt, setAttempt] = useState(0)
  const run = useDependencies([attempt, ...dependencies])
  const latest = useLatest({ load, readAgain, keepDataOnError })
  const startReadingAgain = useRunGuard(run)

  // A layout effect: data of the old dependencies are never painted as those of the new ones.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new run starts a new load.
  useLayoutEffect(() => {
    let isCurrent = true
    const settle = (next: (previous: Resource<T>) => Resource<T>) => {
      if (isCurrent) setResource(next)
    }
    const start = async () => {
      try {
        const data = await latest.current.load()
        settle(() => ({ status: 'ready', data }))
      } catch (failure) {
        const error = asLoadError(failure)
        const keepsData = latest.current.keepDataOnError && !isForbidden(error)
        settle(({ data }) => ({ status: 'error', error, ...(keepsData && withData(data)) }))
      }
    }
    settle(previous =>
      previous.status === 'loading' ? previous : { status: 'loading', ...withData(previous.data) },
    )
    void start()
    return () => {
      isCurrent = false
    }
  }, [run, latest])

  const reload = useCallback(() => setAttempt(count => count + 1), [])
  useDoubt(async () => {
    if (resource.status === 'loading') return reload()
    const isWanted = startReadingAgain()
    try {
      const data = await latest.current.readAgain()
      if (isWanted()) setResource({ status: 'ready', data })
    } catch (failure) {
      // That something went wrong has been said already: what is shown stays, as far as the user may see it.
      const error = asLoadError(failure)
      if (isWanted() && isForbidden(error)) setResource({ status: 'error', error })
    }
  })
  return useMemo(() => ({ ...resource, reload }), [resource, reload])
}

const withData = <T>(data: T | undefined) => (data === undefined ? {} : { data })

/** What the user may no longer see must not stay on screen. */
const isForbidden = (error: unknown) => isApiError(error) && error.code === API_ERROR_CODES.FORBIDDEN
