import { useState } from 'react'
import type { ChangePasswordInput, User } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { useSignOut } from '../../shell/kit/data/useSignOut'
import { AppLogo, BusyButton, Field, FieldError, PasswordInput, useToast } from '../../shell/kit/ui'
import { changedRecord, expectOwnRecord } from '../security/ownRecord'
import { SubmitButton } from './AuthScreen'
import { MIN_PASSWORD_LENGTH } from './accountRules'
import './signin.css'

/** Stands in place of every page while the user signs in with a temporary password. */
export function ForcedPasswordChangePage() {
  const { t } = useI18n()
  const api = useApi()
  const { user, store } = useSession()
  const toast = useToast()
  const { signOut, isSigningOut } = useSignOut()
  const [temporary, setTemporary] = useState('')
  const [password, setPassword] = useState('')
  const [confirmation, setConfirmation] = useState('')
  const [fault, setFault] = useState<string | null>(null)

  const save = useAction({
    send: async (input: ChangePasswordInput, key) => {
      const takeOver = expectOwnRecord(store)
      if (!takeOver) throw new Error(t('登录状态已失效，请重新登录'))
      const answer = api.auth
        .changePassword(input, key)
        .then(({ revokedSessions: _, ...changed }): User => changed)
      if (await takeOver(await changedRecord(api, answer, now => !now.mustChangePassword))) {
        toast(t('新密码已生效'))
        return
      }
      toast(t('新密码已生效，请用新密码重新登录'))
      // Another account that has signed in meanwhile stays.
      if (store.getUser()?.id === user?.id) signOut()
    },
    key: { name: 'force-change-password', life: 'unchanged' },
    inline: true,
  })
  const isBusy = save.busy || isSigningOut
  const error = fault ?? save.error?.message

  const edit = (set: (value: string) => void) => (value: string) => {
    set(value)
    setFault(null)
    save.clearError()
  }
  const submit = () => {
    if (isBusy) return
    const found = firstFault({ temporary, password, confirmation })
    setFault(found && t(found))
    if (!found) save.run({ currentPassword: temporary, newPassword: password })
  }

  return (
    <form
      className="qc-auth qc-auth-forced"
      noValidate
      onSubmit={event => {
        event.preventDefault()
        submit()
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
        busyText={save.busy ? t('设置中…') : null}
        disabled={isBusy || !temporary || !password || !confirmation}
      />
      <BusyButton
        small
        variant="text"
        busy={isSigningOut}
        busyText={t('退出中…')}
        disabled={isBusy}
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
