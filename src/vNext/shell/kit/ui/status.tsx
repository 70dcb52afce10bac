import { CircleAlert, Inbox } from 'lucide-react'
import type { CSSProperties, ReactNode } from 'react'
import type { ModelStatus } from '../../../core/api/types'
import { isApiError } from '../../../core/errors'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { AsyncResourceState } from '../data/useAsyncResource'
import { useBackOnline } from '../data/useBackOnline'
import type { CachedResourceState } from '../data/useCachedResource'
import { formatGroupedNumber } from '../format'
import { Button } from './buttons'
import { classes } from './classes'
import { Spinner } from './Spinner'
import './status.css'
import { useNarrow } from './useNarrow'

export { GenerationProgress } from './GenerationProgress'
export { Spinner }

const STALE_DATA_TEXT = '刷新失败，显示的是上次成功加载的数据'

interface SkeletonProps {
  readonly width?: number | string
  readonly height?: number | string
  /** Where the content is taller for want of width. */
  readonly narrowHeight?: number
  readonly radius?: number | string
  readonly style?: CSSProperties
}

/** As tall as what follows, or the page jumps under the reader. */
export function Skeleton({ width = '100%', height = 16, narrowHeight, radius, style }: SkeletonProps) {
  const isNarrow = useNarrow()
  return (
    <span
      className="qc-skeleton"
      style={{
        width,
        height: isNarrow ? (narrowHeight ?? height) : height,
        ...(radius !== undefined && { borderRadius: radius }),
        ...style,
      }}
      aria-hidden="true"
    />
  )
}

interface StateBlockProps {
  readonly icon?: ReactNode
  readonly title: ReactNode
  readonly hint?: ReactNode
  readonly action?: ReactNode
  /** Alone on its page: further down. */
  readonly page?: boolean
}

/** What stands where there is nothing to show: the fact, then what to do. */
export function StateBlock({ icon, title, hint, action, page }: StateBlockProps) {
  return (
    <div className={classes('qc-state-block', page && 'is-page')} role="status">
      {icon ?? <Inbox size={24} className="qc-icon" />}
      <h3>{title}</h3>
      {hint && <p>{hint}</p>}
      {action}
    </div>
  )
}

interface ErrorStateProps {
  readonly error: unknown
  readonly onRetry?: (() => void) | undefined
  /** Shown as it is. */
  readonly title?: string
  readonly page?: boolean
}

export function ErrorState({ error, onRetry, title, page }: ErrorStateProps) {
  const { t } = useI18n()
  return (
    <div className={classes('qc-state-block is-danger', page && 'is-page')} role="alert">
      <CircleAlert size={24} className="qc-icon" />
      <h3>{title ?? t('加载失败')}</h3>
      <p>{errorMessage(error)}</p>
      {onRetry && <RetryButton onRetry={onRetry} />}
    </div>
  )
}

/** Presses itself once the network is back. */
function RetryButton({ onRetry }: { onRetry: () => void }) {
  const { t } = useI18n()
  useBackOnline(onRetry)
  return (
    <Button variant="ghost" small onClick={() => onRetry()}>
      {t('重试')}
    </Button>
  )
}

/** A resource as pages draw it: what there is, and whether it is the first load or a refresh. */
export function resourceFlags<T>(state: AsyncResourceState<T>): {
  data: T | undefined
  firstLoad: boolean
  refreshing: boolean
} {
  const data = state.data ?? undefined
  const isLoading = state.status === 'loading'
  return { data, firstLoad: isLoading && data === undefined, refreshing: isLoading && data !== undefined }
}

export function RefreshingBadge() {
  const { t } = useI18n()
  return (
    <span className="qc-refreshing" role="status">
      <Spinner size={12} />
      {t('更新中…')}
    </span>
  )
}

type NoticeAlign = 'start' | 'center' | 'flush'

interface RefreshFailedProps {
  readonly text: string | undefined
  readonly detail?: string
  readonly align: NoticeAlign
  readonly onRetry?: (() => void) | undefined
}

function RefreshFailed({ text, detail, align, onRetry }: RefreshFailedProps) {
  const { t } = useI18n()
  return (
    <div className={classes('qc-cache-status is-err', align !== 'start' && `is-${align}`)} role="alert">
      <span>
        {text ?? t(STALE_DATA_TEXT)}
        {detail && <span className="qc-cache-status-detail">{t('（{note}）', { note: detail })}</span>}
      </span>
      {onRetry && <RetryButton onRetry={onRetry} />}
    </div>
  )
}

interface StaleDataNoticeProps {
  readonly state: AsyncResourceState<unknown>
  readonly errorText?: string
  readonly align?: NoticeAlign
}

/** Over data that could not be refreshed. */
export function StaleDataNotice({ state, errorText, align = 'start' }: StaleDataNoticeProps) {
  if (state.status !== 'error' || state.data === undefined || state.data === null) return null
  return (
    <RefreshFailed text={errorText} detail={errorMessage(state.error)} align={align} onRetry={state.reload} />
  )
}

const errorMessage = (error: unknown): string =>
  isApiError(error) || error instanceof Error ? error.message : ''

interface CacheStatusProps {
  readonly state: CachedResourceState<unknown>
  readonly onRetry?: () => void
  readonly errorText?: string
  readonly align?: 'start' | 'center'
}

/** Over data from the page cache: being renewed, or not renewed. */
export function CacheStatus({ state, onRetry, errorText, align = 'start' }: CacheStatusProps) {
  const { t } = useI18n()
  if (state.status !== 'ready') return null
  if (state.stale && state.refreshing) {
    return (
      <div className={classes('qc-cache-status', align === 'center' && 'is-center')} role="status">
        {t('更新中…')}
      </div>
    )
  }
  if (!state.refreshError) return null
  return <RefreshFailed text={errorText} align={align} onRetry={onRetry} />
}

/** The end of a list; `children` say it in words of their own. */
export function ListEnd({ count, children }: { count?: number; children?: ReactNode }) {
  const { t } = useI18n()
  const total =
    count === undefined ? t('已经到底了') : t('已经到底了 · 共 {n} 条', { n: formatGroupedNumber(count) })
  return (
    <p className="qc-list-end" role="status">
      {children ?? total}
    </p>
  )
}

export const MODEL_STATUS_LABELS = {
  available: '正常',
  degraded: '波动',
  maintenance: '维护中',
  offline: '已下线',
} as const satisfies Record<ModelStatus, string>

export function StatusDot({ status }: { status: ModelStatus }) {
  const { t } = useI18n()
  const label = t(MODEL_STATUS_LABELS[status])
  return <span className={`qc-dot qc-dot-${status}`} role="img" aria-label={label} title={label} />
}
