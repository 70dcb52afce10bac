import { useState } from 'react'
import type { AdminModelGroup, Invite } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useUnfinished } from '../../../shell/kit/data/drafts'
import { useAction } from '../../../shell/kit/data/useAction'
import type { AsyncResourceState } from '../../../shell/kit/data/useAsyncResource'
import { usePages } from '../../../shell/kit/data/usePagedList'
import { ConfirmDialog, StateBlock, useNarrow, useToast } from '../../../shell/kit/ui'
import { AdminTable } from '../../frame/AdminTable'
import { findInPages } from '../../shared/findInPages'
import { GroupBindingDialog } from '../../shared/modelGroups'
import { INVITE_COLUMNS } from './inviteColumns'
import { inviteQuestion } from './inviteQuestion'

const idOf = ({ id }: Invite) => id

/** In drafts. */
const INVITE_GROUPS = 'invite-groups'

interface InviteListProps {
  /** Another number after each new code: the list starts anew. */
  readonly refresh: number
  /** Those that a code can be bound to. */
  readonly groups: AsyncResourceState<readonly AdminModelGroup[]>
}

export function InviteList({ refresh, groups }: InviteListProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const isNarrow = useNarrow()
  const [toSwitch, setToSwitch] = useState<Invite | null>(null)
  const [toBind, setToBind] = useState<Invite | null>(null)
  const load = (cursor?: string) => api.admin.invites({ cursor })
  const list = usePages(load, [api, refresh], idOf, { resetOn: 'load', keep: 'invites' })
  useUnfinished(INVITE_GROUPS, groups.data && list.items, idOf, setToBind)

  const switchInvite = useAction({
    send: ({ id, disabledAt }: Invite) => api.admin.setInviteDisabled(id, !disabledAt),
    onDone: (invite, { disabledAt }) => {
      list.replace(invite)
      setToSwitch(null)
      toast(t(disabledAt ? '已恢复该邀请码' : '已停用该邀请码'))
    },
    isRepeatable: true,
  })
  const question = toSwitch && inviteQuestion(toSwitch)

  return (
    <>
      <AdminTable
        label={t(isNarrow ? '邀请码列表（卡片）' : '邀请码列表')}
        list={list}
        idOf={idOf}
        columns={INVITE_COLUMNS}
        className="is-breaking qc-invites"
        sticky
        actions={invite => [
          {
            label: t('分组'),
            disabled: groups.data === undefined,
            title: groups.status === 'error' ? t('分组列表加载失败，请刷新页面重试') : undefined,
            onSelect: () => setToBind(invite),
          },
          {
            label: t(invite.disabledAt ? '恢复' : '停用'),
            danger: !invite.disabledAt,
            onSelect: () => setToSwitch(invite),
          },
        ]}
        note={t(
          '注册必须携带有效邀请码，受邀者会记在码的创建者名下（用户页「邀请人」列）。大众码只存哈希、明文仅创建时可见；个人码一人一枚，停用后主人下次打开「邀请朋友」会自动换发新码。绑定分组后，用此码注册的用户只能用绑定分组内的模型（多个取并集）；改绑定不追溯已注册用户。',
        )}
        empty={
          <StateBlock
            title={t('还没有邀请码')}
            hint={t(
              '点击右上角「新建大众邀请码」创建第一枚；用户的个人码会在其首次打开「邀请朋友」时自动出现',
            )}
          />
        }
      />
      <ConfirmDialog
        open={question !== null}
        title=""
        message=""
        {...question}
        pending={switchInvite.busy}
        onConfirm={() => toSwitch && switchInvite.run(toSwitch)}
        onCancel={() => setToSwitch(null)}
      />
      {toBind && (
        <GroupBindingDialog
          title={t('可用分组 · {name}', {
            name: t(toBind.label || toBind.code || 'aop.inviteCodeFallback'),
          })}
          name={INVITE_GROUPS}
          owner={toBind}
          candidates={groups.data ?? []}
          read={({ id }) => findInPages(load, id)}
          onSave={async groupIds => {
            list.replace(await api.admin.setInviteModelGroups(toBind.id, groupIds))
            toast(t('已更新分组绑定'))
          }}
          onClose={() => setToBind(null)}
        />
      )}
    </>
  )
}
