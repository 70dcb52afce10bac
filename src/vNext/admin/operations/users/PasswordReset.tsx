import type { AdminUser } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { useIssued } from '../../../shell/kit/data/useIssued'
import { useLeaveGuard } from '../../../shell/kit/routing/leaveGuard'
import { ConfirmDialog, noop } from '../../../shell/kit/ui'
import { OneTimeSecret } from '../../shared/OneTimeSecret'
import { userName } from './userTexts'

interface PasswordResetProps {
  /** Whose password is in question; the question is open while there is somebody. */
  readonly user: AdminUser | null
  readonly onClose: () => void
}

interface IssuedPassword {
  readonly user: AdminUser
  readonly tempPassword: string
}

/** Asks, and then shows the temporary password once. */
export function PasswordReset({ user, onClose }: PasswordResetProps) {
  const { t } = useI18n()
  const api = useApi()
  const [issued, setIssued] = useIssued<IssuedPassword>('password')
  const reset = useAction({
    async send(userId: string, key) {
      // Also for whoever has to sign in again meanwhile: no other answer knows the new password.
      setIssued(await api.admin.resetUserPassword(userId, key))
    },
    key: { name: 'reset-password', life: 'success' },
    targetOf: userId => userId,
    scope: user,
    onDone: onClose,
  })
  // The old password is void by then.
  useLeaveGuard(reset.busy, noop)
  return (
    <>
      <ConfirmDialog
        open={user !== null}
        title={t('重置该用户的密码？')}
        message={t(
          '将为「{name}」生成一次性临时密码：其所有设备立即下线、旧密码作废，用临时密码登录后会被要求立即设置新密码。',
          { name: user ? userName(user) : '' },
        )}
        confirmText="生成临时密码"
        danger
        pending={reset.busy}
        onConfirm={() => user && reset.run(user.id)}
        onCancel={onClose}
      />
      <TemporaryPasswordDialog issued={issued} onClose={() => setIssued(null)} />
    </>
  )
}

interface TemporaryPasswordDialogProps {
  /** Open while there is one. */
  readonly issued: IssuedPassword | null
  readonly onClose: () => void
}

function TemporaryPasswordDialog({ issued, onClose }: TemporaryPasswordDialogProps) {
  const { t } = useI18n()
  return (
    <OneTimeSecret
      open={issued !== null}
      title={t('临时密码 · {name}', { name: issued ? userName(issued.user) : '' })}
      secret={issued?.tempPassword ?? ''}
      name={t('临时密码')}
      warning={t(
        '只显示这一次，关闭后无法找回（服务端只存哈希）。请把它发给用户本人；对方登录后会被要求立即设置自己的新密码。',
      )}
      copied={t('已复制临时密码')}
      copyFailed="复制失败，请长按/选中密码手动复制"
      closeLabel="我已保存好"
      onClose={onClose}
    />
  )
}
