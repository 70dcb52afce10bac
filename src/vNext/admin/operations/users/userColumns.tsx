import type { AdminUser, UserRole } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatCount } from '../../../shell/kit/format'
import { ACTIONS_COLUMN, Chip, type Column } from '../../../shell/kit/ui'
import { ModelGroupNames } from '../../shared/modelGroups'
import type { ResizableColumn } from '../../shared/resizableColumns'
import { UserNoteEditor } from './UserNoteEditor'
import type { UserChanged } from './userChanges'
import { balanceText, userName } from './userTexts'

type UserColumn = Column<AdminUser> & ResizableColumn

/** The table's columns in the order of those who never moved one. */
export const userTableColumns = (onNoteSaved: UserChanged): readonly UserColumn[] => [
  {
    id: 'memberNo',
    label: 'ID',
    min: 48,
    cell: ({ memberNo }) => memberNo && <span className="qc-num">{memberNo}</span>,
  },
  {
    id: 'user',
    label: '用户',
    min: 96,
    cell: user => (
      <div className="qc-user-name">
        <b title={userName(user)}>{userName(user)}</b>
        <UserNoteEditor user={user} onSaved={onNoteSaved} />
      </div>
    ),
  },
  {
    id: 'email',
    label: '邮箱',
    min: 96,
    cell: ({ email }) => (
      <span className="qc-user-mail qc-ellipsis" title={email}>
        {email}
      </span>
    ),
  },
  { id: 'inviter', label: '邀请人', min: 64, cell: inviter },
  { id: 'groups', label: '分组', min: 56, cell: groups },
  { id: 'balance', label: '可用余额', min: 72, numeric: true, cell: balance },
  { id: 'webSearch', label: '联网查询', min: 64, numeric: true, cell: webSearches },
  { id: 'status', label: '状态', min: 56, cell: user => <Standing user={user} /> },
  { id: 'risk', label: '风险标记', min: 64, cell: risks },
  { ...ACTIONS_COLUMN, min: 140 },
]

/** What a card shows, always in this order. */
export const userCardColumns = (onNoteSaved: UserChanged): readonly Column<AdminUser>[] => [
  { id: 'user', label: '用户', place: 'title', cell: userName },
  {
    id: 'email',
    label: '邮箱',
    place: 'sub',
    cell: ({ memberNo, email }) => (memberNo ? `ID ${memberNo} · ${email}` : email),
  },
  { id: 'status', label: '状态', place: 'state', cell: user => <Standing user={user} /> },
  {
    id: 'note',
    label: '备注',
    place: 'line',
    cell: user => <UserNoteEditor user={user} onSaved={onNoteSaved} />,
    words: ({ adminNote }) => adminNote ?? '',
  },
  { id: 'balance', label: '可用余额', numeric: true, cell: balance },
  {
    id: 'webSearch',
    label: 'aop.webSearchCount',
    numeric: true,
    cell: user => <Times count={user.webSearchCount} />,
  },
  { id: 'inviter', label: '邀请人', cell: inviter },
  { id: 'groups', label: '分组', cell: groups },
  { id: 'risk', label: '风险标记', cell: risks },
]

// Functions, so that the columns above can be read before what they show.
function inviter({ invitedBy }: AdminUser) {
  const name = invitedBy?.displayName
  return (
    name && (
      <span className="qc-user-short" title={name}>
        {name}
      </span>
    )
  )
}

function groups({ modelGroups }: AdminUser) {
  return (
    <span className="qc-user-short">
      <ModelGroupNames groups={modelGroups} />
    </span>
  )
}

function balance({ wallet }: AdminUser) {
  return balanceText(wallet)
}

function webSearches({ webSearchCount }: AdminUser) {
  return <span className={webSearchCount === 0 ? 'qc-dim' : undefined}>{formatCount(webSearchCount)}</span>
}

function risks({ riskFlags }: AdminUser) {
  return riskFlags.length > 0 && <RiskFlags flags={riskFlags} />
}

function Times({ count }: { readonly count: number }) {
  const { t } = useI18n()
  return t('{n} 次', { n: formatCount(count) })
}

const ROLE_CHIPS = {
  admin: { tone: 'accent', label: '管理员' },
  operator: { tone: 'warn', label: '协管' },
  user: null,
} as const satisfies Record<UserRole, object | null>

/** Whether the account may be used, and what it may do besides. */
function Standing({ user: { status, role } }: { readonly user: AdminUser }) {
  const { t } = useI18n()
  const isActive = status === 'active'
  const staff = ROLE_CHIPS[role]
  return (
    <span className="qc-user-chips">
      <Chip tone={isActive ? 'ok' : 'danger'}>{t(isActive ? '正常' : '已停用')}</Chip>
      {staff && <Chip tone={staff.tone}>{t(staff.label)}</Chip>}
    </span>
  )
}

function RiskFlags({ flags }: { readonly flags: readonly string[] }) {
  const { t } = useI18n()
  return (
    <span className="qc-user-chips">
      {flags.map(flag => (
        <Chip key={flag} tone="warn">
          {flag === 'spend_spike' ? t('消费激增') : flag}
        </Chip>
      ))}
    </span>
  )
}
