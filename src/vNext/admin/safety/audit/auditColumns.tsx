import type { AuditEntry } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { translate } from '../../../core/i18n/translate'
import { formatDateTime, NO_VALUE } from '../../../shell/kit/format'
import type { Column } from '../../../shell/kit/ui'
import { Breakable } from '../../shared/Breakable'
import { AuditMetadataCell } from './AuditMetadataCell'
import { ACTION_TEXT } from './auditActions'
import { hasDetails } from './auditSummary'

const TIME: Column<AuditEntry> = {
  id: 'time',
  label: '时间',
  place: 'sub',
  cell: ({ createdAt }) => <span className="qc-num">{formatDateTime(createdAt)}</span>,
}

const ACTOR: Column<AuditEntry> = {
  id: 'actor',
  label: '操作者',
  place: 'sub',
  cell: ({ actor }) => <ActorName email={actor?.email} />,
  words: ({ actor }) => actor?.email ?? '',
}

const targetOf = ({ targetType, targetId }: AuditEntry) => [targetType, targetId].filter(Boolean).join('/')

const REST: readonly Column<AuditEntry>[] = [
  {
    id: 'action',
    label: '动作',
    place: 'title',
    wrap: true,
    cell: ({ action }) => <ActionName code={action} withCode />,
    inCard: ({ action }) => <ActionName code={action} />,
    words: ({ action }) => translate(ACTION_TEXT[action] ?? action),
  },
  {
    id: 'target',
    label: '对象',
    wrap: true,
    cell: entry => {
      const target = targetOf(entry)
      return (
        target && (
          <code className="qc-admin-code qc-audits-target">
            <Breakable text={target} />
          </code>
        )
      )
    },
    words: targetOf,
  },
  {
    id: 'details',
    label: '详情',
    place: 'line',
    wrap: true,
    cell: entry => hasDetails(entry.metadata) && <AuditMetadataCell entry={entry} />,
  },
  {
    id: 'ip',
    label: 'IP',
    cell: ({ ipAddress }) => ipAddress && <span className="qc-audits-ip">{ipAddress}</span>,
    inCard: ({ ipAddress }) => ipAddress || NO_VALUE,
  },
]

export const AUDIT_COLUMNS: readonly Column<AuditEntry>[] = [TIME, ACTOR, ...REST]

/** In a card the actor comes before the time. */
export const AUDIT_CARD_COLUMNS: readonly Column<AuditEntry>[] = [ACTOR, TIME, ...REST]

function ActorName({ email }: { readonly email: string | undefined }) {
  const { t } = useI18n()
  return email ? (
    <span className="qc-audits-actor" title={email}>
      {email}
    </span>
  ) : (
    <span className="qc-muted">{t('系统')}</span>
  )
}

/** An action that came after this version shows as the backend calls it. */
function ActionName({ code, withCode }: { readonly code: string; readonly withCode?: boolean }) {
  const { t } = useI18n()
  const name = ACTION_TEXT[code]
  if (!name) return <Breakable text={code} />
  return (
    <span className="qc-audits-action">
      <b>{t(name)}</b>
      {withCode && (
        <small className="qc-admin-code">
          <Breakable text={code} />
        </small>
      )}
    </span>
  )
}
