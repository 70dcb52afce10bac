import type { AdminModelGroup } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { translate } from '../../../core/i18n/translate'
import { formatCount, formatMultiplier } from '../../../shell/kit/format'
import { Chip, type Column } from '../../../shell/kit/ui'

const MULTIPLIER: Column<AdminModelGroup> = {
  id: 'multiplier',
  label: '倍率',
  numeric: true,
  cell: ({ multiplierMicros }) => <b>{formatMultiplier(multiplierMicros)}</b>,
}

const MEMBERS: Column<AdminModelGroup> = {
  id: 'members',
  label: '成员数',
  numeric: true,
  cell: ({ models }) => formatCount(models.length),
}

export const GROUP_COLUMNS: readonly Column<AdminModelGroup>[] = [
  {
    id: 'group',
    label: '分组',
    wrap: true,
    cell: group => (
      <>
        <span className="qc-group-name">
          <b>{translate(group.name)}</b>
          <GroupChips group={group} />
        </span>
        <small className="qc-admin-code">{group.id}</small>
        {group.description && <small>{translate(group.description)}</small>}
      </>
    ),
  },
  MULTIPLIER,
  MEMBERS,
  { id: 'order', label: '排序', numeric: true, cell: ({ sortOrder }) => sortOrder },
]

export const GROUP_CARD_COLUMNS: readonly Column<AdminModelGroup>[] = [
  { id: 'name', label: '分组', place: 'title', cell: ({ name }) => translate(name) },
  { id: 'id', label: '分组 ID', place: 'sub', cell: ({ id }) => <code className="qc-admin-code">{id}</code> },
  { id: 'state', label: '状态', place: 'state', cell: group => <GroupChips group={group} /> },
  {
    id: 'description',
    label: '描述',
    place: 'line',
    cell: ({ description }) => description && translate(description),
  },
  MULTIPLIER,
  MEMBERS,
]

function GroupChips({ group: { isDefault, visible, archivedAt } }: { readonly group: AdminModelGroup }) {
  const { t } = useI18n()
  return (
    <>
      {isDefault && <Chip>{t('默认')}</Chip>}
      {!visible && <Chip tone="warn">{t('隐藏')}</Chip>}
      {archivedAt && <Chip tone="neutral">{t('已停用')}</Chip>}
    </>
  )
}
