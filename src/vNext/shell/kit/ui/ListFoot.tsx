import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { PagedList } from '../data/usePagedList'
import { BusyButton, Button } from './buttons'
import './listFoot.css'
import { ListEnd } from './status'

interface ListFootProps {
  readonly list: Pick<PagedList<unknown>, 'foot' | 'loadMore'>
  /** Instead of "已经到底了"; null for nothing. Shown as it is. */
  readonly end?: string | null
  /** The way out of a failure. A text key. */
  readonly retry?: string
}

/** Below a paged list: the way to more, why it failed, or that this is all. */
export function ListFoot({ list: { foot, loadMore }, end, retry = '重试' }: ListFootProps) {
  const { t } = useI18n()
  switch (foot.phase) {
    case 'unknown':
      return null
    case 'failed':
      return (
        <div className="qc-list-foot is-failed" role="alert">
          <span>{foot.error.message}</span>
          <Button variant="ghost" small onClick={loadMore}>
            {t(retry)}
          </Button>
        </div>
      )
    case 'end':
      return end === null ? null : end === undefined ? <ListEnd /> : <ListEnd>{end}</ListEnd>
    default:
      return (
        <div className="qc-list-foot">
          <BusyButton
            small
            busy={foot.phase === 'loading'}
            disabled={foot.phase === 'more' && foot.isWaiting}
            onClick={loadMore}
          >
            {t('加载更多')}
          </BusyButton>
        </div>
      )
  }
}
