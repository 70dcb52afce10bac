import { useEffect, useState, useSyncExternalStore } from 'react'
import type { ResetPasswordInput } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { markLogoutIntent } from '../../core/flags/sessionMarks'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { IS_DEMO } from '../../core/settings'
import { useAction } from '../../shell/kit/data/useAction'
import { goUp } from '../../shell/kit/routing/route'
import { Button, Field, PasswordInput, TextInput } from '../../shell/kit/ui'
import { AuthScreen, FormFailure, LoginLink, SubmitButton } from './AuthScreen'
import { isSixDigits, isValidEmail, MIN_PASSWORD_LENGTH } from './accountRules'
import { authPageHref } from './authPageHref'
import { forgetCodeRequest, noteCodeRequest, readCodeRequest } from './codeRequest'
import { EmailCodeField } from './EmailCodeField'
import { resetDone } from './resetDone'
import { useEmailCode } from './useEmailCode'

// The wording never tells whether the address is registered.
const CODE_SENT_TEXTS = IS_DEMO
  ? {
      plain: '如果该邮箱已注册，验证码已发送（演示万能码 908172）',
      withMinutes: '如果该邮箱已注册，验证码已发送（演示万能码 908172），{m} 分钟内有效',
    }
  : {
      plain: '如果该邮箱已注册，验证码已发出，请查收（也看看垃圾箱）',
      withMinutes: '如果该邮箱已注册，验证码已发出，请查收（也看看垃圾箱），{m} 分钟内有效',
    }

interface ResetForm {
  readonly email: string
  readonly code: string
  readonly password: string
  readonly confirmation: string
}

type ResetErrors = { readonly [Field in keyof ResetForm]?: string | undefined }

const NO_INPUT: ResetForm = { email: '', code: '', password: '', confirmation: '' }

export function ResetPasswordPage() {
  const isDone = useSyncExternalStore(resetDone.subscribe, resetDone.get)
  useEffect(() => () => resetDone.set(false), [])
  return isDone ? <PasswordWasReset /> : <ResetPasswordForm />
}

function PasswordWasReset() {
  const { t } = useI18n()
  return (
    <AuthScreen isInner slogan={t('密码已重置')}>
      <p className="qc-auth-legal">{t('新密码已生效，所有设备均已退出登录。')}</p>
      <Button variant="primary" block className="qc-auth-submit" onClick={() => goUp(authPageHref('/login'))}>
        {t('用新密码登录')}
      </Button>
    </AuthScreen>
  )
}

function ResetPasswordForm() {
  const { t } = useI18n()
  const api = useApi()
  const [form, setForm] = useState(() => ({ ...NO_INPUT, email: readCodeRequest().email }))
  const [errors, setErrors] = useState<ResetErrors>({})
  const emailCode = useEmailCode({ purpose: 'reset', sentTexts: CODE_SENT_TEXTS })

  const edit = (name: keyof ResetForm) => (value: string) => {
    setForm(current => ({ ...current, [name]: value }))
    setErrors(shown => ({
      ...shown,
      [name]: undefined,
      ...(name === 'password' && { confirmation: undefined }),
    }))
    reset.clearError()
    if (name === 'email') emailCode.reset()
  }

  const requestCode = () => {
    const isValid = isValidEmail(form.email)
    // That there was no code yet would hide how the request went.
    setErrors(shown => ({
      ...shown,
      email: isValid ? undefined : '请输入注册时使用的邮箱',
      code: undefined,
    }))
    if (!isValid) return
    noteCodeRequest({ email: form.email })
    void emailCode.send(form.email)
  }

  const reset = useAction({
    send: async (input: ResetPasswordInput, key) => {
      // The reset ends this device's session too, which is no expiry.
      markLogoutIntent()
      await api.auth.resetPassword(input, key)
      forgetCodeRequest()
      resetDone.set(true)
    },
    key: { name: 'reset-password', life: 'unchanged' },
    onFail: ({ code, message }) => {
      if (code !== 'EMAIL_CODE_INVALID') return false
      setErrors({ code: message })
      return true
    },
    inline: true,
  })
  const submit = () => {
    const found = resetErrors(form)
    setErrors(found)
    if (Object.keys(found).length > 0) return
    reset.run({
      email: form.email.trim().toLowerCase(),
      code: form.code.trim(),
      newPassword: form.password,
    })
  }

  const errorOf = (name: keyof ResetForm) => errors[name] && t(errors[name])
  return (
    <AuthScreen
      isInner
      slogan={t('找回密码')}
      onSubmit={submit}
      isBusy={reset.busy}
      foot={
        <span>
          {t('想起密码了？')}
          <LoginLink>{t('返回登录')}</LoginLink>
        </span>
      }
    >
      <Field label={t('邮箱')} error={errorOf('email')}>
        <TextInput
          type="email"
          value={form.email}
          onChange={edit('email')}
          placeholder={t('注册时使用的邮箱')}
          autoComplete="email"
          autoCapitalize="none"
          spellCheck={false}
        />
      </Field>
      <EmailCodeField
        value={form.code}
        onChange={edit('code')}
        error={errorOf('code')}
        code={emailCode}
        onRequest={requestCode}
      />
      <Field label={t('新密码')} error={errorOf('password')} hint={!errors.password && t('至少 10 位')}>
        <PasswordInput
          value={form.password}
          onChange={edit('password')}
          placeholder={t('设置新密码')}
          autoComplete="new-password"
        />
      </Field>
      <Field label={t('确认新密码')} error={errorOf('confirmation')}>
        <PasswordInput
          value={form.confirmation}
          onChange={edit('confirmation')}
          placeholder={t('再输入一遍新密码')}
          autoComplete="new-password"
        />
      </Field>
      <FormFailure error={reset.error} />
      <SubmitButton label={t('重置密码')} busyText={reset.busy ? t('重置中…') : null} />
    </AuthScreen>
  )
}

function resetErrors({ email, code, password, confirmation }: ResetForm): ResetErrors {
  return {
    ...(!isValidEmail(email) && { email: '请输入注册时使用的邮箱' }),
    ...(!isSixDigits(code) && { code: '请填写 6 位验证码' }),
    ...(password.length < MIN_PASSWORD_LENGTH
      ? { password: '新密码至少 10 位' }
      : confirmation !== password && { confirmation: '两次输入的密码不一致' }),
  }
}
