import { useCallback, useMemo, useState } from 'react'
import type { AdminUser } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/data/useAsyncResource'
import { useKept } from '../../../shell/data/useKept'
import { useLatest } from '../../../shell/data/useLatest'
import { usePages } from '../../../shell/data/usePagedList'
import { useHashRoute } from '../../../shell/routing/useHashRoute'
import { Button, PagedTable, SearchInput, SegmentedControl, Skeleton, StateBlock } from '../../../shell/ui'
import { AdminPage, showNoAccess } from '../../frame/AdminPage'
import { useDragReorder } from '../../shared/useDragReorder'
import { UserDialogs } from './UserDialogs'
import { USER_ROW_ACTIONS, type UserAction, type UserQuestion, userAction } from './userActions'
import { userCardColumns } from './userColumns'
import './users.css'
import { USER_STATUS_FILTERS, type UserStatusFilter } from './userTexts'
import { useUserTable } from './useUserTable'

const ACTION_ORDER_KEY = 'qc.admin.users.actions.v1'

const idOf = ({ id }: AdminUser) => id
const nameOf = (action: UserAction) => action

export function AdminUsersPage() {
  const { t } = useI18n()
  const api = useApi()
  const viewer = useSession().user
  const isAdmin = viewer?.role === 'admin'
  const from = useHashRoute().query.get('from')
  const [search, setSearch] = useKept('search', '')
  const [query, setQuery] = useKept('query', '')
  const [status, setStatus] = useKept<UserStatusFilter>('status', '')
  const [question, setQuestion] = useState<UserQuestion | null>(null)

  const list = usePages(
    cursor => api.admin.users({ query: query || undefined, status: status || undefined, cursor }),
    [api, query, status],
    idOf,
    { resetOn: 'arrival', keep: 'users' },
  )
  const modelGroups = useAsyncResource(
    async () => (isAdmin ? (await api.admin.modelGroups()).filter(group => !group.archivedAt) : []),
    [api, isAdmin],
  )

  const { items, replace } = list
  const latestItems = useLatest(items)
  const changeUser = useCallback(
    (userId: string, changed: Partial<AdminUser>) => {
      const user = latestItems.current.find(({ id }) => id === userId)
      if (user) replace({ ...user, ...changed })
    },
    [latestItems, replace],
  )
  const saveNote = useCallback(({ id, adminNote }: AdminUser) => changeUser(id, { adminNote }), [changeUser])
  const { columns, layout } = useUserTable(saveNote)
  const cardColumns = useMemo(() => userCardColumns(saveNote), [saveNote])
  const actionOrder = useDragReorder(USER_ROW_ACTIONS, nameOf, ACTION_ORDER_KEY)

  const actionsOf = (user: AdminUser) => {
    const surroundings = { t, viewer, from, groups: modelGroups.status, ask: setQuestion }
    const actions = actionOrder.orderedItems.flatMap(name => {
      const action = userAction(name, user, surroundings)
      if (!action) return []
      const className = actionOrder.dropClass(name, user.id)
      return { ...action, id: name, props: { ...actionOrder.dragProps(name, user.id), className } }
    })
    return isAdmin ? actions : [...actions, { label: t('只读'), isNote: true as const }]
  }

  return (
    <AdminPage path="/admin/users" title={t('用户与余额')}>
      <div className="qc-toolbar qc-users-bar">
        <SearchInput
          label={t('搜索用户')}
          placeholder={t('按邮箱或昵称搜索')}
          value={search}
          onChange={setSearch}
          onSearch={text => setQuery(text.trim())}
        />
        <Button small onClick={() => setQuery(search.trim())}>
          {t('搜索')}
        </Button>
        <i className="qc-spacer" />
        <SegmentedControl
          label={t('按状态筛选')}
          options={USER_STATUS_FILTERS.map(({ value, label }) => ({ value, label: t(label) }))}
          value={status}
          onChange={setStatus}
        />
      </div>
      <PagedTable
        label={t('用户列表')}
        list={list}
        idOf={idOf}
        columns={columns}
        cardColumns={cardColumns}
        actions={actionsOf}
        layout={layout}
        sticky
        className="qc-users-table"
        refused={showNoAccess}
        skeleton={<Skeleton height={320} radius={16} />}
        frame={rows => (
          <section className="qc-card is-flush qc-admin-list" aria-label={t('用户列表')}>
            {rows}
          </section>
        )}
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
