import type { ReactNode } from 'react'
import { API_ERROR_CODES, type ApiError, isApiError } from '../../../core/errors'
import type { AsyncResourceState } from '../data/useAsyncResource'
import type { CachedResourceState } from '../data/useCachedResource'
import { ListSkeleton } from './pageBlocks'
import { CacheStatus, ErrorState, StaleDataNotice } from './status'

interface LoadedProps<T> {
  /** What `useAsyncResource` or `useCachedResource` gave. */
  readonly state: AsyncResourceState<T> | CachedResourceState<T>
  readonly children: (data: T) => ReactNode
  /** In the shape of the content, while there is none. */
  readonly skeleton?: ReactNode
  /** What a user sees who may not see it; without it, the backend's refusal as any other failure. */
  readonly refused?: ((error: ApiError) => ReactNode) | undefined
  /** Above the cause of a failed first load. Shown as it is. */
  readonly errorTitle?: string
  /** Over data that could not be renewed. Shown as it is. */
  readonly staleText?: string
  readonly noticeAlign?: 'start' | 'center' | 'flush'
  /** For pages that place the notice over old data themselves. */
  readonly noticeless?: boolean
}

/** The states of loaded data, always in this order: refused, first load, failed, old, there. */
export function Loaded<T>({
  state,
  children,
  skeleton = <ListSkeleton />,
  refused,
  errorTitle,
  staleText,
  noticeAlign = 'start',
  noticeless = false,
}: LoadedProps<T>) {
  const { data, error } = state
  const refusal = isApiError(error) && error.code === API_ERROR_CODES.FORBIDDEN ? error : null
  if (refusal && refused) return refused(refusal)
  if (data === undefined) {
    if (state.status !== 'error') return skeleton
    return <ErrorState error={error} title={errorTitle} onRetry={state.reload} />
  }
  return (
    <>
      {!noticeless && <OldDataNotice state={state} errorText={staleText} align={noticeAlign} />}
      {children(data)}
    </>
  )
}

interface OldDataNoticeProps {
  readonly state: AsyncResourceState<unknown> | CachedResourceState<unknown>
  readonly errorText: string | undefined
  readonly align: 'start' | 'center' | 'flush'
}

function OldDataNotice({ state, errorText, align }: OldDataNoticeProps) {
  if (!('refresh' in state)) return <StaleDataNotice state={state} errorText={errorText} align={align} />
  return (
    <CacheStatus
      state={state}
      onRetry={state.refresh}
      errorText={errorText}
      align={align === 'center' ? align : 'start'}
    />
  )
}
