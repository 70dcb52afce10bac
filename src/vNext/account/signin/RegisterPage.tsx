import { useEffect, useId, useRef, useState } from 'react'
import type { RegisterInput, RegisterPolicy } from '../../core/api/types'
import { useApi, useMockScenario } from '../../core/contexts'
import { API_ERROR_CODES, type ApiError, toApiError } from '../../core/errors'
import { storeSignupBonus } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { type IdempotentSubmission, reuseIdempotentAction } from '../../core/idempotency'
import { forgetRememberedAccount } from '../../core/session/account'
import { BUILD_SETTINGS } from '../../core/settings'
import { getDeviceId } from '../../shell/device/deviceIdentity'
import { inviteCodeFromHash } from '../../shell/routing/route'
import { Banner, Checkbox, Field, FieldError, PasswordInput, Skeleton, TextInput } from '../../shell/ui'
import { AuthScreen, FormFailure, LegalLinks, SubmitButton } from './AuthScreen'
import { isValidEmail } from './accountRules'
import { authPageHref, leaveSignIn } from './authPageHref'
import { EmailCodeField } from './EmailCodeField'
import { type RegisterErrors, type RegisterForm, registerErrors, registerInput } from './registerForm'
import { useEmailCode } from './useEmailCode'

const isDemo = BUILD_SETTINGS.apiMode !== 'live'
const PLAIN_POLICY: RegisterPolicy = { emailVerificationRequired: false, mailConfigured: false }
const MAIL_POLICY: RegisterPolicy = { emailVerificationRequired: true, mailConfigured: true }

const CODE_SENT_TEXTS = isDemo
  ? {
      plain: '验证码已发送（演示环境万能码 908172）',
      withMinutes: '验证码已发送（演示环境万能码 908172），{m} 分钟内有效',
    }
  : {
      plain: '验证码已发送，请到邮箱查收（也看看垃圾箱）',
      withMinutes: '验证码已发送，请到邮箱查收（也看看垃圾箱），{m} 分钟内有效',
    }

/** The refusals that belong to one field of the form. */
const FIELD_REFUSALS: Readonly<Record<string, keyof RegisterErrors>> = {
  [API_ERROR_CODES.INVITE_CODE_INVALID]: 'inviteCode',
  EMAIL_REQUIRED: 'account',
  EMAIL_CODE_REQUIRED: 'emailCode',
  EMAIL_CODE_INVALID: 'emailCode',
}

export function RegisterPage() {
  const { t } = useI18n()
  const api = useApi()
  const scenario = useMockScenario()
  const [prefilledCode] = useState(() => inviteCodeFromHash(window.location.hash))
  const [policy, setPolicy] = useState<RegisterPolicy | null>(null)
  const [form, setForm] = useState<RegisterForm>({
    inviteCode: prefilledCode ?? '',
    account: '',
    emailCode: '',
    password: '',
    confirmation: '',
    displayName: '',
    agrees: false,
  })
  const [errors, setErrors] = useState<RegisterErrors>({})
  const [failure, setFailure] = useState<ApiError | null>(null)
  const [isBusy, setBusy] = useState(false)
  const submission = useRef<IdempotentSubmission<RegisterInput> | null>(null)
  const agreementErrorId = useId()
  const usesMail = policy?.mailConfigured === true

  const emailCode = useEmailCode({
    purpose: 'register',
    sentTexts: CODE_SENT_TEXTS,
    onRefused: error => {
      if (error.code !== 'EMAIL_EXISTS') return false
      setErrors(shown => ({ ...shown, account: '该邮箱已注册，请直接登录' }))
      return true
    },
  })

  useEffect(() => {
    let isMounted = true
    api.auth
      .registerPolicy()
      // The backend asks for what is missing when the form is sent.
      .catch(() => PLAIN_POLICY)
      .then(known => {
        if (isMounted) setPolicy(known)
      })
    return () => {
      isMounted = false
    }
  }, [api])

  const edit =
    <Name extends keyof RegisterForm>(name: Name, ...alsoClears: (keyof RegisterErrors)[]) =>
    (value: RegisterForm[Name]) => {
      setForm(current => ({ ...current, [name]: value }))
      if (name === 'displayName') return
      setErrors(shown => ({
        ...shown,
        [name]: undefined,
        ...Object.fromEntries(alsoClears.map(field => [field, undefined])),
      }))
      if (name !== 'agrees') setFailure(null)
      if (name === 'account') emailCode.reset()
    }

  const requestCode = () => {
    if (isValidEmail(form.account)) void emailCode.send(form.account)
    else setErrors(shown => ({ ...shown, account: '请输入有效的邮箱地址' }))
  }

  // Registering signs the user in, which rebuilds the page before the call returns: everything below runs on.
  const register = async () => {
    if (isBusy || !policy) return
    const found = registerErrors(form, usesMail)
    setErrors(found)
    if (Object.keys(found).length > 0) return
    setBusy(true)
    setFailure(null)
    try {
      const input = registerInput(form, usesMail)
      const fingerprint = JSON.stringify(input)
      const deviceFingerprint =
        submission.current?.fingerprint === fingerprint ? undefined : await getDeviceId()
      submission.current = reuseIdempotentAction(submission.current, 'register', fingerprint, () => ({
        ...input,
        ...(deviceFingerprint && { deviceFingerprint }),
      }))
      const result = await api.auth.register(submission.current.input, submission.current.action.key)
      submission.current = null
      if (result.signupBonusMicrounits) storeSignupBonus(result.signupBonusMicrounits)
      forgetRememberedAccount()
      leaveSignIn(scenario)
    } catch (error) {
      showRefusal(toApiError(error))
    }
    setBusy(false)
  }

  const showRefusal = (error: ApiError) => {
    const field = FIELD_REFUSALS[error.code]
    if (error.code === 'EMAIL_REQUIRED' || error.code === 'EMAIL_CODE_REQUIRED') setPolicy(MAIL_POLICY)
    if (field) setErrors({ [field]: error.message })
    else setFailure(error)
  }

  const errorOf = (name: keyof RegisterErrors) => errors[name] && t(errors[name])
  const isPrefilled = prefilledCode !== null && !errors.inviteCode

  return (
    <AuthScreen
      isInner
      slogan={t('当前为邀请制注册')}
      onSubmit={register}
      foot={
        <span>
          {t('已有账号？')}
          <a href={authPageHref('/login', scenario)}>{t('直接登录')}</a>
        </span>
      }
    >
      <Field
        label={t('邀请码')}
        error={errorOf('inviteCode')}
        hint={
          <>
            {t(isDemo ? '示例邀请码：QC-GUESTS-4817' : '请输入你收到的邀请码')}
            {isPrefilled && (
              <span className="qc-auth-prefilled">{t('邀请码已从链接自动填入，可直接注册')}</span>
            )}
          </>
        }
      >
        <TextInput
          value={form.inviteCode}
          onChange={edit('inviteCode')}
          placeholder="QC-XXXX-XXXX"
          autoCapitalize="characters"
          autoComplete="off"
          spellCheck={false}
        />
      </Field>
      <p className="qc-hint">
        {t('没有邀请码？')}
        <a className="qc-link" href={BUILD_SETTINGS.publicHost || '/'} target="_blank" rel="noopener">
          {t('可联系推荐你的朋友获取，或到官网查看获取方式')}
        </a>
      </p>
      {policy ? (
        <Field
          label={t(usesMail ? '邮箱' : '账号')}
          error={errorOf('account')}
          hint={usesMail && t('用于登录与找回密码')}
        >
          <TextInput
            type={usesMail ? 'email' : 'text'}
            value={form.account}
            onChange={edit('account')}
            placeholder={t(usesMail ? '你的邮箱地址' : '用户名或邮箱')}
            autoComplete={usesMail ? 'email' : 'username'}
            autoCapitalize="none"
            autoCorrect="off"
            spellCheck={false}
          />
        </Field>
      ) : (
        <div className="qc-field" aria-busy="true">
          <span className="qc-label">{t('账号')}</span>
          <Skeleton height={44} radius={12} />
        </div>
      )}
      {usesMail && (
        <EmailCodeField
          value={form.emailCode}
          onChange={edit('emailCode')}
          error={errorOf('emailCode')}
          code={emailCode}
          onRequest={requestCode}
        />
      )}
      <Field label={t('密码')} error={errorOf('password')} hint={!errors.password && t('至少 10 位')}>
        <PasswordInput
          value={form.password}
          onChange={edit('password', 'confirmation')}
          placeholder={t('设置登录密码')}
          autoComplete="new-password"
        />
      </Field>
      <Field label={t('确认密码')} error={errorOf('confirmation')}>
        <PasswordInput
          value={form.confirmation}
          onChange={edit('confirmation')}
          placeholder={t('再输入一遍密码')}
          autoComplete="new-password"
        />
      </Field>
      <Field label={t('昵称（可选）')}>
        <TextInput
          value={form.displayName}
          onChange={edit('displayName')}
          placeholder={t('给自己起个名字')}
          maxLength={24}
          autoComplete="nickname"
        />
      </Field>
      <div className="qc-field">
        <Checkbox
          checked={form.agrees}
          onChange={edit('agrees')}
          aria-invalid={errors.agrees ? true : undefined}
          aria-describedby={errors.agrees && agreementErrorId}
        >
          <span>
            {t('我已阅读并同意')}
            <LegalLinks />
          </span>
        </Checkbox>
        {errors.agrees && <FieldError id={agreementErrorId}>{t(errors.agrees)}</FieldError>}
      </div>
      <FormFailure error={failure} />
      {policy && !usesMail && (
        <Banner>{t('用户名账号无法自助找回密码，注册后建议在「账号与安全」绑定邮箱')}</Banner>
      )}
      <SubmitButton label={t('注册并登录')} busyText={isBusy ? t('注册中…') : policy ? null : t('加载中…')} />
    </AuthScreen>
  )
}
