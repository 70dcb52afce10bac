import { CircleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import type { AsyncResourceState } from '../../shell/kit/data/useAsyncResource'
import { useBackOnline } from '../../shell/kit/data/useBackOnline'
import { BlockLoadError, Button, Card, ErrorState, StaleDataNotice } from '../../shell/kit/ui'

type Resource = AsyncResourceState<unknown>

/** What failed and has nothing to show, in the order of the page. */
export const failedLoads = (resources: readonly Resource[]): readonly Resource[] =>
  resources.filter(({ status, data }) => status === 'error' && data === undefined)

export const reloadAll = (resources: readonly Resource[]): void => {
  for (const { reload } of resources) reload()
}

/** Two failures or more are told once, at the top; the blocks then only say that they are among them. */
export function ConsoleLoadErrors({ failures }: { failures: readonly Resource[] }) {
  const { t } = useI18n()
  const isShown = failures.length > 1
  const retry = () => reloadAll(failures)
  useBackOnline(() => isShown && retry())
  if (!isShown) return null
  return (
    <Card>
      <div className="qc-state-block is-danger" role="alert">
        <CircleAlert size={24} className="qc-icon" />
        <h3>{t('有 {n} 块数据没能加载出来', { n: failures.length })}</h3>
        <p>{failures[0]?.error?.message}</p>
        <Button variant="ghost" small onClick={retry}>
          {t('全部重试')}
        </Button>
      </div>
    </Card>
  )
}

/** Says that some blocks show what was loaded before. */
export function ConsoleOutdated({ resources }: { resources: readonly Resource[] }) {
  const { t } = useI18n()
  const outdated = resources.filter(({ status, data }) => status === 'error' && data !== undefined)
  if (!outdated[0]) return null
  return (
    <StaleDataNotice
      state={{ ...outdated[0], reload: () => reloadAll(outdated) }}
      errorText={t('部分数据刷新失败，显示的是上次成功的数据，各卡时间窗可能不一致')}
      align="flush"
    />
  )
}

interface ConsoleBlockProps<T> {
  readonly state: AsyncResourceState<T>
  /** All that failed on the page. */
  readonly failures: readonly Resource[]
  /** In the shape of the content. */
  readonly skeleton: ReactNode
  /** Shown as it is. */
  readonly errorTitle?: string
  /** What stands here when other blocks failed as well. */
  readonly amongOthers?: ReactNode
  /** For content that brings its own cards: a failure gets one too. */
  readonly inCard?: boolean
  readonly children: (data: T) => ReactNode
}

/** One block of a console page: on its way, failed, or there. */
export function ConsoleBlock<T>({
  state,
  failures,
  skeleton,
  errorTitle,
  amongOthers = <BlockLoadError />,
  inCard = false,
  children,
}: ConsoleBlockProps<T>) {
  if (state.data !== undefined) return children(state.data)
  if (state.status !== 'error') return skeleton
  const notice =
    failures.length > 1 ? (
      amongOthers
    ) : (
      <ErrorState error={state.error} title={errorTitle} onRetry={state.reload} />
    )
  return inCard && notice ? <Card>{notice}</Card> : notice
}
