import { useState } from 'react'
import type { AdminModelGroup } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { ConfirmDialog, useToast } from '../../../shell/kit/ui'
import { GroupBindingDialog } from '../../shared/modelGroups'
import { walletAfter } from './adjustment'
import { PasswordReset } from './PasswordReset'
import { readUser } from './readUser'
import type { UserQuestion } from './userActions'
import { USER_CHANGES, type UserChanged } from './userChanges'
import { userName } from './userTexts'
import { WalletAdjustDialog } from './WalletAdjustDialog'

/** In drafts. */
export const USER_GROUPS = 'user-groups'

interface UserDialogsProps {
  readonly question: UserQuestion | null
  readonly onClose: () => void
  readonly modelGroups: readonly AdminModelGroup[]
  readonly onChanged: UserChanged
  /** The rows may be older than what the backend has. */
  readonly onOutdated: () => void
}

/** All that is asked before a user or a balance changes. */
export function UserDialogs({ question, onClose, modelGroups, onChanged, onOutdated }: UserDialogsProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  // Users with an unconfirmed adjustment. It may still be on its way when their balance is read again.
  const [doubted] = useState(() => new Set<string>())
  const user = question?.user
  return (
    <>
      <ChangeQuestion question={question} onClose={onClose} onChanged={onChanged} />
      <PasswordReset user={question?.ask === 'reset' ? question.user : null} onClose={onClose} />
      {user && question.ask === 'adjust' && (
        <WalletAdjustDialog
          user={user}
          isDoubtful={doubted.has(user.id)}
          onUnconfirmed={() => doubted.add(user.id)}
          onClose={onClose}
          onDone={entry => {
            onClose()
            if (!entry) return onOutdated()
            doubted.delete(user.id)
            onChanged(user.id, { wallet: walletAfter(entry, user.wallet) })
          }}
        />
      )}
      {user && question.ask === 'groups' && (
        <GroupBindingDialog
          title={t('可用分组 · {name}', { name: userName(user) })}
          name={USER_GROUPS}
          owner={user}
          candidates={modelGroups}
          hint={user.role === 'admin' ? t('管理员账号不受分组限制（绑定仍会保存）') : undefined}
          read={user => readUser(api.admin, user)}
          onSave={async ids => {
            const { modelGroups } = await api.admin.setUserModelGroups(user.id, ids)
            onChanged(user.id, { modelGroups })
            toast(t('已更新分组绑定'))
          }}
          onClose={onClose}
        />
      )}
    </>
  )
}

function ChangeQuestion({
  question,
  onClose,
  onChanged,
}: Pick<UserDialogsProps, 'question' | 'onClose' | 'onChanged'>) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const asked = question?.ask === 'change' ? question : null
  const change = asked && USER_CHANGES[asked.change]
  const apply = useAction({
    send: ({ change, user }: NonNullable<typeof asked>) => USER_CHANGES[change].send(api, user.id),
    onDone(changed, { change, user }) {
      onChanged(user.id, changed)
      onClose()
      toast(t(USER_CHANGES[change].done))
    },
    isRepeatable: true,
  })
  return (
    <ConfirmDialog
      open={asked !== null}
      title={t(change?.title ?? '')}
      message={t(change?.message ?? '', { name: asked ? userName(asked.user) : '' })}
      confirmText={change?.confirmText ?? ''}
      danger={change !== null && 'danger' in change}
      pending={apply.busy}
      onConfirm={() => asked && apply.run(asked)}
      onCancel={onClose}
    />
  )
}
