import { BroadcastImage } from '../../../account/broadcasts'
import type { BroadcastStatus } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatCount, formatDateTime } from '../../../shell/kit/format'
import { Chip, type Column, classes } from '../../../shell/kit/ui'
import type { Broadcast, BroadcastChannel } from './channels'
import { FoldedText } from './FoldedText'

const TIME: Column<Broadcast> = {
  id: 'time',
  label: '发布时间',
  place: 'sub',
  cell: ({ createdAt }) => <span className="qc-num">{formatDateTime(createdAt)}</span>,
}

const ACKNOWLEDGED: Column<Broadcast> = {
  id: 'acknowledged',
  label: '已确认',
  numeric: true,
  cell: ({ ackCount }) => formatCount(ackCount),
}

const STATUS: Column<Broadcast> = {
  id: 'status',
  label: '状态',
  place: 'state',
  cell: ({ status, updatedAt }) => <Status status={status} since={updatedAt} />,
  inCard: ({ status }) => <Status status={status} />,
}

/** The history as a table, and as cards, where title and text stand apart. */
export function broadcastColumns(kind: BroadcastChannel['kind']) {
  const picture = (record: Broadcast) => (
    <BroadcastImage admin kind={kind} id={record.id} url={record.imageUrl} size="thumb" alt={record.title} />
  )
  const facts = kind === 'announcement' ? [ACKNOWLEDGED, STATUS] : [STATUS]
  const columns: readonly Column<Broadcast>[] = [
    TIME,
    {
      id: 'picture',
      label: '配图',
      cell: record => <div className="qc-broadcast-thumb">{picture(record)}</div>,
    },
    { id: 'content', label: '内容', wrap: true, cell: record => <Words record={record} withTitle /> },
    ...facts,
  ]
  const cardColumns: readonly Column<Broadcast>[] = [
    { id: 'title', label: '内容', place: 'title', cell: ({ title }) => title },
    TIME,
    {
      id: 'content',
      label: '内容',
      place: 'line',
      cell: record => (
        <div className="qc-broadcast-body">
          {picture(record)}
          <Words record={record} />
        </div>
      ),
    },
    ...facts,
  ]
  return { columns, cardColumns }
}

interface WordsProps {
  readonly record: Broadcast
  readonly withTitle?: boolean
}

function Words({ record: { id, title, content, status }, withTitle = false }: WordsProps) {
  return (
    <div className={classes('qc-broadcast-words', status === 'retracted' && 'is-retracted')}>
      {withTitle && title && <b>{title}</b>}
      <FoldedText name={`text ${id}`} text={content} />
    </div>
  )
}

interface StatusProps {
  readonly status: BroadcastStatus
  /** When it was taken back, where there is room to say it. */
  readonly since?: string
}

function Status({ status, since }: StatusProps) {
  const { t } = useI18n()
  if (status === 'published') return <Chip>{t('生效中')}</Chip>
  if (!since) return <Chip tone="neutral">{t('已撤下')}</Chip>
  // The line breaks there only where the table is narrow.
  const time = `\n${formatDateTime(since)}`
  return <span className="qc-broadcast-gone">{t('已撤下 · {time}', { time })}</span>
}
