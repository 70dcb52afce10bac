import type { AuditEntry } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useKept } from '../../../shell/kit/data/useKept'
import { usePages } from '../../../shell/kit/data/usePagedList'
import { GroupedSelect, StateBlock, useNarrow } from '../../../shell/kit/ui'
import { AdminPage } from '../../frame/AdminPage'
import { AdminTable } from '../../frame/AdminTable'
import { OpenRowsContext, useOpenRows } from '../../shared/openRows'
import './audit.css'
import { ACTION_GROUPS, ACTION_TEXT } from './auditActions'
import { AUDIT_CARD_COLUMNS, AUDIT_COLUMNS } from './auditColumns'

const idOf = ({ id }: AuditEntry) => id

const isOffered = (action: unknown) =>
  action === '' || (typeof action === 'string' && ACTION_TEXT[action] !== undefined)

/** Who did what to whom or what: the trail of all actions that matter. */
export function AdminAuditPage() {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  const { admin } = useApi()
  const [action, setAction] = useKept('action', '', isOffered)
  const list = usePages(
    cursor => admin.auditLogs({ cursor, action: action || undefined }),
    [admin, action],
    idOf,
    { keep: 'audit' },
  )

  const openRows = useOpenRows('details')

  return (
    <AdminPage title={t('审计记录')}>
      <div className="qc-toolbar qc-audits-bar">
        <GroupedSelect
          label={t('按动作筛选')}
          value={action}
          onChange={setAction}
          options={[{ value: '', label: t('全部动作') }]}
          groups={ACTION_GROUPS.map(({ label, actions }) => ({
            label: t(label),
            options: Object.entries(actions).map(([value, name]) => ({ value, label: t(name) })),
          }))}
        />
      </div>
      <OpenRowsContext value={openRows}>
        <AdminTable
          label={t(isNarrow ? '审计记录（卡片）' : '审计记录列表')}
          list={list}
          idOf={idOf}
          columns={AUDIT_COLUMNS}
          cardColumns={AUDIT_CARD_COLUMNS}
          sticky
          className="is-top"
          rowHeight={84}
          cardClass="qc-audits"
          cardLabel={t('审计记录列表')}
          note={t('审计只记动作与对象，不含任何敏感明文（临时密码、充值码等一律不入审计）。')}
          empty={
            <StateBlock
              title={t('暂无审计记录')}
              hint={t('关键管理动作（调账、改价、改名等）会在这里留痕')}
            />
          }
        />
      </OpenRowsContext>
    </AdminPage>
  )
}
