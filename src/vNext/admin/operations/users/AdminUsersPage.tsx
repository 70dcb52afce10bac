import { useMemo, useState } from 'react'
import { useApi, useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useUnfinished } from '../../../shell/kit/data/drafts'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../shell/kit/data/useKept'
import { SegmentedControl, StateBlock, useNarrow } from '../../../shell/kit/ui'
import { AdminPage } from '../../frame/AdminPage'
import { AdminTable } from '../../frame/AdminTable'
import { bindableGroups } from '../../shared/modelGroups'
import { SearchWithButton } from '../../shared/SearchWithButton'
import { USER_GROUPS, UserDialogs } from './UserDialogs'
import type { UserQuestion } from './userActions'
import { userCardColumns } from './userColumns'
import './users.css'
import { USER_STATUS_FILTERS } from './userTexts'
import { idOf, useUserList } from './useUserList'
import { useUserRowActions } from './useUserRowActions'
import { useUserTable } from './useUserTable'
import { ADJUSTMENT } from './WalletAdjustDialog'

export function AdminUsersPage() {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  const { list, status, setStatus, setQuery, changeUser } = useUserList()
  const [search, setSearch] = useKept('search', '')
  const [question, setQuestion] = useState<UserQuestion | null>(null)
  const modelGroups = useModelGroups()
  useUnfinished(ADJUSTMENT, list.items, idOf, user => user && setQuestion({ ask: 'adjust', user }))
  useUnfinished(
    USER_GROUPS,
    modelGroups.data && list.items,
    idOf,
    user => user && setQuestion({ ask: 'groups', user }),
  )

  const { columns, layout } = useUserTable(changeUser)
  const cardColumns = useMemo(() => userCardColumns(changeUser), [changeUser])
  const actions = useUserRowActions(modelGroups.status, setQuestion)

  return (
    <AdminPage title={t('用户与余额')}>
      <div className="qc-toolbar qc-users-bar">
        <SearchWithButton
          label={t('搜索用户')}
          placeholder={t('按邮箱或昵称搜索')}
          text={search}
          onChange={setSearch}
          onSearch={text => setQuery(text.trim())}
        />
        <i className="qc-spacer" />
        <SegmentedControl
          label={t('按状态筛选')}
          options={USER_STATUS_FILTERS.map(({ value, label }) => ({ value, label: t(label) }))}
          value={status}
          onChange={setStatus}
        />
      </div>
      <AdminTable
        label={t(isNarrow ? '用户列表（卡片）' : '用户列表')}
        list={list}
        idOf={idOf}
        columns={columns}
        cardColumns={cardColumns}
        actions={actions}
        layout={layout}
        sticky
        className="qc-users-table"
        rowHeight={62}
        cardLabel={t('用户列表')}
        empty={<StateBlock title={t('没有匹配的用户')} hint={t('换一个搜索词或筛选条件试试')} />}
      />
      <UserDialogs
        question={question}
        onClose={() => setQuestion(null)}
        modelGroups={modelGroups.data ?? []}
        onChanged={changeUser}
        onOutdated={list.first.reload}
      />
    </AdminPage>
  )
}

/** Those that a user can be bound to. Operators bind nobody. */
function useModelGroups() {
  const api = useApi()
  const isAdmin = useSession().user?.role === 'admin'
  return useAsyncResource(async () => (isAdmin ? bindableGroups(api.admin) : []), [api, isAdmin])
}
