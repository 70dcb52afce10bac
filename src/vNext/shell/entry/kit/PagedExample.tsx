import { useState } from 'react'
import type { AdminUser, UserStatus } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../kit/data/useAction'
import { useDebouncedValue } from '../../kit/data/useDebouncedValue'
import { usePages } from '../../kit/data/usePagedList'
import { formatMoney } from '../../kit/format'
import {
  BusyButton,
  Chip,
  type Column,
  Dialog,
  Field,
  Form,
  PagedTable,
  SearchInput,
  StateBlock,
  TextArea,
} from '../../kit/ui'

const MAX_NOTE = 200

const balanceOf = ({ wallet }: AdminUser) => wallet.availableMicrounits

const COLUMNS: readonly Column<AdminUser>[] = [
  { id: 'name', label: '用户', place: 'title', cell: user => <b>{user.displayName}</b> },
  { id: 'email', label: '邮箱', place: 'sub', cell: user => user.email },
  { id: 'note', label: '备注', wrap: true, place: 'line', cell: user => user.adminNote },
  { id: 'balance', label: '可用余额', numeric: true, cell: user => formatMoney(balanceOf(user)) },
  { id: 'status', label: '状态', place: 'state', cell: user => <Status status={user.status} /> },
]

function Status({ status }: { status: UserStatus }) {
  const { t } = useI18n()
  const isActive = status === 'active'
  return <Chip tone={isActive ? 'ok' : 'danger'}>{t(isActive ? '正常' : '已停用')}</Chip>
}

/** A filtered list that comes page by page, with actions in its rows and a form in a dialog. */
export function PagedExample() {
  const { t } = useI18n()
  const api = useApi()
  const [search, setSearch] = useState('')
  const [edit, setEdit] = useState<{ user: AdminUser; note: string } | null>(null)
  const query = useDebouncedValue(search.trim(), 300)

  const list = usePages(
    cursor => api.admin.users({ query, cursor }),
    [api, query],
    user => user.id,
  )
  const toggle = useAction({
    send: (user: AdminUser) =>
      api.admin.updateUserStatus(user.id, user.status === 'active' ? 'suspended' : 'active'),
    targetOf: user => user.id,
    onDone: (changed, user) => list.replace({ ...user, ...changed }),
  })
  const save = useAction({
    send: ({ user, note }: NonNullable<typeof edit>) => api.admin.setUserNote(user.id, note.trim()),
    onDone: ({ adminNote }, { user }) => {
      list.replace({ ...user, adminNote })
      setEdit(null)
    },
    inline: true,
    scope: edit?.user,
  })

  return (
    <>
      <div className="qc-toolbar">
        <SearchInput label={t('按邮箱或昵称搜索')} value={search} onChange={setSearch} />
      </div>
      <PagedTable
        label={t('用户')}
        list={list}
        idOf={user => user.id}
        columns={COLUMNS}
        actions={user => [
          { label: t('备注'), onSelect: () => setEdit({ user, note: user.adminNote ?? '' }) },
          {
            label: t(user.status === 'active' ? '停用' : '恢复'),
            danger: user.status === 'active',
            busy: toggle.busyTarget === user.id,
            onSelect: () => toggle.run(user),
          },
        ]}
        empty={<StateBlock title={t('没有匹配的用户')} />}
      />
      <Dialog
        open={edit !== null}
        onClose={() => setEdit(null)}
        title={t('备注')}
        dirty={edit !== null && edit.note !== (edit.user.adminNote ?? '')}
        closeDisabled={save.busy}
        error={save.error?.message}
        footer={
          <BusyButton type="submit" form="user-note" variant="primary" busy={save.busy}>
            {t('保存')}
          </BusyButton>
        }
      >
        <Form id="user-note" onSubmit={() => edit && save.run(edit)}>
          <Field label={t('备注')} count={[edit?.note.length ?? 0, MAX_NOTE]}>
            <TextArea
              value={edit?.note ?? ''}
              maxLength={MAX_NOTE}
              onChange={note => setEdit(open => open && { ...open, note })}
            />
          </Field>
        </Form>
      </Dialog>
    </>
  )
}
