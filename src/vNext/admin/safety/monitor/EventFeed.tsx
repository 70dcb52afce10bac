import { useMemo } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { Card, DataTable, ListFoot, Loaded, Skeleton, StateBlock, useNarrow } from '../../../shell/kit/ui'
import { showNoAccess } from '../../frame/AdminPage'
import { type EventActions, eventCardColumns, eventColumns } from './eventColumns'
import { eventId, type MonitorFeed } from './useMonitorFeed'

interface EventFeedProps extends EventActions {
  readonly feed: MonitorFeed
}

/** The filter's decisions as they come in. */
export function EventFeed({ feed, ...actions }: EventFeedProps) {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  const { first, list, isAwaiting } = feed
  const latest = useLatest(actions)
  const columns = useMemo(() => {
    const steady: EventActions = {
      onlyUser: event => latest.current.onlyUser(event),
      openHistory: event => latest.current.openHistory(event),
    }
    return { table: eventColumns(steady), cards: eventCardColumns(steady) }
  }, [latest])

  return (
    <Loaded state={first} refused={showNoAccess} noticeless skeleton={<Skeleton height={420} radius={16} />}>
      {() => (
        <div>
          <Card flush className="qc-admin-list" aria-label={t('内容监控流水')}>
            {list.items.length === 0 ? (
              <StateBlock title={t('暂无记录')} hint={t('用户的发言与生图/视频提示词会实时出现在这里')} />
            ) : (
              <DataTable
                label={t(isNarrow ? '内容监控（卡片）' : '内容监控流水')}
                className="is-top qc-feed"
                sticky
                live
                rowHeight={92}
                rows={list.items}
                idOf={eventId}
                columns={columns.table}
                cardColumns={columns.cards}
                isAwaiting={isAwaiting}
              />
            )}
            <p className="qc-admin-note">
              {t(
                '底账保留 90 天，用户删除会话不影响；生成图的服务器副本 1~3 天过期，过期后仅剩提示词。观察词（标黄）已放行，请人工复核；硬拦词（标红）的请求未出网、未扣费。',
              )}
            </p>
          </Card>
          {(list.items.length > 0 || list.foot.phase !== 'end') && <ListFoot list={list} />}
        </div>
      )}
    </Loaded>
  )
}
