import { Image, MessagesSquare } from 'lucide-react'
import type { ModerationEvent, ModerationKind, UserRef } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { Button, Chip, type Column } from '../../../shell/kit/ui'
import { EventContent } from './EventContent'
import './eventColumns.css'
import { MODERATION_KIND_LABELS } from './moderationTables'
import { VerdictChip } from './VerdictChip'

/** What can be done from an event. */
export interface EventActions {
  readonly onlyUser: (event: ModerationEvent) => void
  readonly openHistory: (event: ModerationEvent) => void
}

export const userLabel = ({ displayName, email, id }: UserRef): string => displayName || email || id

const TIME: Column<ModerationEvent> = {
  id: 'time',
  label: '时间',
  place: 'sub',
  cell: ({ createdAt }) => <span className="qc-num">{formatDateTime(createdAt)}</span>,
}

const KIND: Column<ModerationEvent> = {
  id: 'kind',
  label: '类型',
  place: 'sub',
  cell: ({ kind }) => <KindChip kind={kind} />,
  inCard: ({ kind }) => <KindName kind={kind} />,
}

const VERDICT: Column<ModerationEvent> = {
  id: 'verdict',
  label: '处置',
  place: 'state',
  cell: ({ action }) => <VerdictChip action={action} />,
}

const CONTENT: Column<ModerationEvent> = {
  id: 'content',
  label: '内容',
  place: 'line',
  wrap: true,
  cell: event => <EventContent event={event} />,
  words: ({ content }) => content,
}

export const eventColumns = (actions: EventActions): readonly Column<ModerationEvent>[] => [
  TIME,
  {
    id: 'user',
    label: 'aop.thUser',
    cell: event => (
      <div className="qc-event-who">
        <b title={event.user.email}>{userLabel(event.user)}</b>
        <div>
          {event.user.memberNo !== null && <small>#{event.user.memberNo}</small>}
          <EventButtons event={event} actions={actions} quiet />
        </div>
      </div>
    ),
  },
  KIND,
  VERDICT,
  CONTENT,
]

export const eventCardColumns = (actions: EventActions): readonly Column<ModerationEvent>[] => [
  {
    id: 'user',
    label: 'aop.thUser',
    place: 'title',
    cell: ({ user }) => (
      <>
        {userLabel(user)}
        {user.memberNo !== null && <span className="qc-event-number"> #{user.memberNo}</span>}
      </>
    ),
  },
  TIME,
  KIND,
  VERDICT,
  CONTENT,
  {
    id: 'actions',
    label: '操作',
    place: 'line',
    cell: event => (
      <div className="qc-event-buttons">
        <EventButtons event={event} actions={actions} />
      </div>
    ),
  },
]

interface EventButtonsProps {
  readonly event: ModerationEvent
  readonly actions: EventActions
  readonly quiet?: boolean
}

function EventButtons({ event, actions, quiet }: EventButtonsProps) {
  const { t } = useI18n()
  const variant = quiet ? 'ghost' : 'plain'
  return (
    <>
      <Button small variant={variant} onClick={() => actions.onlyUser(event)}>
        {t('只看此人')}
      </Button>
      <Button small variant={variant} onClick={() => actions.openHistory(event)}>
        <MessagesSquare size={13} className="qc-icon" />
        {t('查看记录')}
      </Button>
    </>
  )
}

function KindChip({ kind }: { readonly kind: ModerationKind }) {
  return (
    <Chip tone="neutral">
      {kind === 'imggen' && <Image size={12} className="qc-icon" />}
      <KindName kind={kind} />
    </Chip>
  )
}

/** A kind that came after this version shows as the backend calls it. */
function KindName({ kind }: { readonly kind: ModerationKind }) {
  const { t } = useI18n()
  return t(MODERATION_KIND_LABELS[kind] ?? kind)
}
