import { useRef, useState } from 'react'
import type { ChangePasswordInput, User } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { toApiError } from '../../core/errors'
import { markLogoutIntent } from '../../core/flags/sessionMarks'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { type IdempotentSubmission, reuseIdempotentAction } from '../../core/idempotency'
import type { UserUpdateGuard } from '../../core/session/types'
import { wipeUserLocalData } from '../../core/storage/wipe'
import { AppLogo, BusyButton, Field, FieldError, PasswordInput, useToast } from '../../shell/ui'
import { SubmitButton } from './AuthScreen'
import { MIN_PASSWORD_LENGTH } from './accountRules'
import './signin.css'

/** Stands in place of every page while the user signs in with a temporary password. */
export function ForcedPasswordChangePage() {
  const { t } = useI18n()
  const api = useApi()
  const { user, store } = useSession()
  const toast = useToast()
  const [temporary, setTemporary] = useState('')
  const [password, setPassword] = useState('')
  const [confirmation, setConfirmation] = useState('')
  const [error, setError] = useState<string | null>(null)
  const [busy, setBusy] = useState<'saving' | 'signing-out' | null>(null)
  const submission = useRef<IdempotentSubmission<ChangePasswordInput> | null>(null)

  const edit = (set: (value: string) => void) => (value: string) => {
    set(value)
    setError(null)
  }

  const save = async () => {
    if (busy) return
    const fault = firstFault({ temporary, password, confirmation })
    if (fault) {
      setError(t(fault))
      return
    }
    setBusy('saving')
    setError(null)
    try {
      const guard = store.captureUserUpdateGuard()
      if (!guard) {
        setError(t('登录状态已失效，请重新登录'))
        return
      }
      const input = { currentPassword: temporary, newPassword: password }
      submission.current = reuseIdempotentAction(
        submission.current,
        'force-change-password',
        JSON.stringify(input),
        () => input,
      )
      const { revokedSessions: _, ...changed } = await api.auth.changePassword(
        submission.current.input,
        submission.current.action.key,
      )
      submission.current = null
      if (await keepUser(changed, guard)) {
        toast(t('新密码已生效'))
      } else {
        toast(t('新密码已生效，请用新密码重新登录'))
        await signOut()
      }
    } catch (failure) {
      setError(toApiError(failure).message)
    } finally {
      setBusy(null)
    }
  }

  /** The session may have been refreshed meanwhile: a new guard then fits. */
  const keepUser = async (changed: User, guard: UserUpdateGuard): Promise<boolean> => {
    if (await store.updateUser(changed, guard)) return true
    const newGuard = store.captureUserUpdateGuard()
    return newGuard !== null && store.updateUser(changed, newGuard)
  }

  const signOut = async () => {
    setBusy('signing-out')
    markLogoutIntent()
    try {
      // The session of this device ends even when the backend cannot be told.
      await api.auth.logout().catch(() => {})
      wipeUserLocalData(user?.id)
    } finally {
      setBusy(null)
    }
  }

  return (
    <form
      className="qc-auth qc-auth-forced"
      noValidate
      onSubmit={event => {
        event.preventDefault()
        void save()
      }}
    >
      <header>
        <AppLogo size={64} />
        <h1>{t('设置新密码')}</h1>
        <p className="qc-hint">{t('管理员重置了你的密码，设置新密码后继续使用')}</p>
        {user && <p className="qc-hint">{t('当前账号：{email}', { email: user.email })}</p>}
      </header>
      <Field label={t('临时密码')} hint={t('管理员发给你的一次性密码')}>
        <PasswordInput value={temporary} onChange={edit(setTemporary)} autoComplete="current-password" />
      </Field>
      <Field label={t('新密码')} hint={t('至少 10 位')}>
        <PasswordInput value={password} onChange={edit(setPassword)} autoComplete="new-password" />
      </Field>
      <Field label={t('确认新密码')}>
        <PasswordInput value={confirmation} onChange={edit(setConfirmation)} autoComplete="new-password" />
      </Field>
      {error && <FieldError>{error}</FieldError>}
      <SubmitButton
        label={t('设置新密码')}
        busyText={busy === 'saving' ? t('设置中…') : null}
        disabled={busy !== null || !temporary || !password || !confirmation}
      />
      <BusyButton
        small
        variant="text"
        busy={busy === 'signing-out'}
        busyText={t('退出中…')}
        disabled={busy !== null}
        onClick={signOut}
      >
        {t('退出登录')}
      </BusyButton>
    </form>
  )
}

interface Passwords {
  readonly temporary: string
  readonly password: string
  readonly confirmation: string
}

/** The first thing that is wrong, as a text key. */
function firstFault({ temporary, password, confirmation }: Passwords): string | null {
  if (!temporary) return '请输入临时密码'
  if (password.length < MIN_PASSWORD_LENGTH) return '新密码至少 10 位'
  if (password === temporary) return '新密码不能与临时密码相同'
  return confirmation === password ? null : '两次输入的新密码不一致'
}
