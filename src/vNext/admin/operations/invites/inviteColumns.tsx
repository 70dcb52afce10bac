import type { Invite } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { translate } from '../../../core/i18n/translate'
import { serverNow } from '../../../core/serverClock'
import { formatCount, formatDate } from '../../../shell/kit/format'
import { Chip, type Column } from '../../../shell/kit/ui'
import { ModelGroupNames } from '../../shared/modelGroups'
import { inviteStatusChip } from './inviteStatus'

export const INVITE_COLUMNS: readonly Column<Invite>[] = [
  {
    id: 'code',
    label: '邀请码 / 标签',
    place: 'title',
    wrap: true,
    cell: ({ code, label }) =>
      code ? <code className="qc-invite-code">{code}</code> : <b>{label ? translate(label) : '—'}</b>,
  },
  {
    id: 'kind',
    label: '类型',
    place: 'state',
    cell: ({ kind }) => (
      <Chip tone={kind === 'personal' ? 'accent' : 'neutral'}>
        {translate(kind === 'personal' ? '个人' : '大众')}
      </Chip>
    ),
  },
  {
    id: 'creator',
    label: '创建者',
    place: 'sub',
    wrap: true,
    cell: ({ createdBy }) => createdBy?.displayName || translate('系统'),
  },
  {
    id: 'uses',
    label: '已用 / 上限',
    numeric: true,
    cell: ({ uses, maxUses }) => (
      <>
        {formatCount(uses)}
        <span className="qc-muted"> / {formatCount(maxUses)}</span>
      </>
    ),
  },
  { id: 'status', label: '状态', place: 'state', cell: invite => <InviteStatusChip invite={invite} /> },
  {
    id: 'groups',
    label: '分组',
    wrap: true,
    cell: ({ modelGroups }) => <ModelGroupNames groups={modelGroups} />,
  },
  {
    id: 'expiry',
    label: '有效期至',
    cell: ({ expiresAt }) => (expiresAt ? formatDate(expiresAt) : translate('长期')),
  },
  { id: 'created', label: '创建时间', place: 'sub', cell: ({ createdAt }) => formatDate(createdAt) },
]

function InviteStatusChip({ invite }: { readonly invite: Invite }) {
  const { t } = useI18n()
  const { label, tone } = inviteStatusChip(invite, serverNow())
  return <Chip tone={tone}>{t(label)}</Chip>
}
