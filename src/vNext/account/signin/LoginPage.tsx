import { useRef, useState } from 'react'
import { useApi } from '../../core/contexts'
import { isNativeApp } from '../../core/device/platform'
import { API_ERROR_CODES, createApiError, isApiError } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { translate } from '../../core/i18n/translate'
import { forgetRememberedAccount, loadRememberedAccount, rememberAccount } from '../../core/session/account'
import { IS_DEMO } from '../../core/settings'
import { onlyReading } from '../../shell/kit/data/doubt'
import { useAction } from '../../shell/kit/data/useAction'
import { getDeviceLabel } from '../../shell/kit/device/deviceIdentity'
import { leaveSignIn } from '../../shell/kit/routing/leaveSignIn'
import { expiredReasonFromHash } from '../../shell/kit/routing/route'
import { Banner, Checkbox, Field, isComposing, JoinDot, PasswordInput, TextInput } from '../../shell/kit/ui'
import { LazyPart, lazyPart } from '../../shell/kit/ui/LazyPart'
import { LazyPartOffline } from '../../shell/kit/ui/LazyPartOffline'
import { AuthScreen, FormFailure, LegalLinks, SubmitButton } from './AuthScreen'
import { isValidAccount } from './accountRules'
import { authPageHref } from './authPageHref'
import { forgetCodeRequest } from './codeRequest'

const WhyUsSheet = lazyPart(() => import('./WhyUsSheet'), 'WhyUsSheet')

interface FieldErrors {
  readonly account?: string
  readonly password?: string
}

export function LoginPage() {
  const { t } = useI18n()
  const api = useApi()
  const [remembered] = useState(loadRememberedAccount)
  const [hasExpired] = useState(() => expiredReasonFromHash(window.location.hash) === 'expired')
  const [account, setAccount] = useState(remembered?.account ?? '')
  const [password, setPassword] = useState('')
  const [remembers, setRemembers] = useState(remembered !== null || isNativeApp())
  const [fieldErrors, setFieldErrors] = useState<FieldErrors>({})
  const [showsWhyUs, setShowsWhyUs] = useState(false)
  const passwordField = useRef<HTMLInputElement>(null)

  const edit = (field: keyof FieldErrors, set: (value: string) => void) => (value: string) => {
    set(value)
    setFieldErrors(({ [field]: _, ...others }) => others)
    signIn.clearError()
  }

  const signIn = useAction({
    // Signing in rebuilds the whole page before the call below returns; what follows it must run all the same.
    send: async () => {
      const deviceName = await getDeviceLabel()
      // One that went without an answer has changed nothing that the user would have to know of.
      await onlyReading(api.auth.login({ email: account.trim(), password, deviceName })).catch(explain)
      if (remembers) rememberAccount(account.trim())
      else forgetRememberedAccount()
      forgetCodeRequest()
      leaveSignIn()
    },
    inline: true,
  })
  const submit = () => {
    const errors = {
      ...(!isValidAccount(account) && { account: '账号需为 2-32 位用户名（中英文、数字、._-）或有效邮箱' }),
      ...(password === '' && { password: '请输入密码' }),
    }
    setFieldErrors(errors)
    if (Object.keys(errors).length === 0) signIn.run()
  }

  return (
    <AuthScreen
      slogan={t('一个账号，装下你需要的所有模型')}
      notice={hasExpired && <Banner>{t('登录状态已过期，重新登录后会回到刚才的页面')}</Banner>}
      onSubmit={submit}
      isBusy={signIn.busy}
      foot={
        <>
          <span>
            {t('没有账号？')}
            <a href={authPageHref('/register')}>{t('使用邀请码注册')}</a>
          </span>
          <JoinDot />
          <a href={authPageHref('/reset-password')}>{t('忘记密码')}</a>
          <JoinDot />
          <a href={authPageHref('/account-erasure-receipt')}>{t('注销回执查询')}</a>
          <button type="button" className="qc-auth-why" onClick={() => setShowsWhyUs(true)}>
            {t('为什么选栖川 ›')}
          </button>
          <LazyPart
            source={WhyUsSheet}
            ahead={!showsWhyUs}
            offline={retry => <LazyPartOffline onRetry={retry} />}
            open={showsWhyUs}
            onClose={() => setShowsWhyUs(false)}
          />
        </>
      }
    >
      <h1 className="qc-sr">{t('登录')}</h1>
      <Field label={t('账号')} error={fieldErrors.account && t(fieldErrors.account)}>
        <TextInput
          value={account}
          onChange={edit('account', setAccount)}
          placeholder={t('用户名或邮箱')}
          autoComplete="username"
          autoCapitalize="none"
          autoCorrect="off"
          spellCheck={false}
          enterKeyHint="next"
          onKeyDown={event => {
            if (event.key !== 'Enter' || isComposing(event)) return
            event.preventDefault()
            passwordField.current?.focus()
          }}
        />
      </Field>
      <Field label={t('密码')} error={fieldErrors.password && t(fieldErrors.password)}>
        <PasswordInput
          ref={passwordField}
          value={password}
          onChange={edit('password', setPassword)}
          placeholder={t('输入密码')}
          autoComplete="current-password"
          enterKeyHint="go"
        />
      </Field>
      <Checkbox
        checked={remembers}
        onChange={checked => {
          setRemembers(checked)
          if (!checked) forgetRememberedAccount()
        }}
      >
        {t('记住账号')}
      </Checkbox>
      <FormFailure error={signIn.error} />
      <SubmitButton label={t('登录')} busyText={signIn.busy ? t('登录中…') : null} />
      <p className="qc-auth-legal">
        {t('登录即代表同意')}
        <LegalLinks />
      </p>
      {IS_DEMO && (
        <p className="qc-hint">
          {t('演示环境：任意账号 + 任意密码即可登录；注册流程请用邀请码 QC-GUESTS-4817。')}
        </p>
      )}
    </AuthScreen>
  )
}

/** The backend's 401 speaks of a session; here it means the password. */
function explain(error: unknown): never {
  if (!isApiError(error) || error.status !== 401 || error.code !== API_ERROR_CODES.UNAUTHORIZED) throw error
  throw createApiError({ ...error, message: translate('账号或密码不正确，请检查后重试') })
}
