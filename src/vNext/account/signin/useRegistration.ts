import { useEffect, useRef, useState } from 'react'
import type { RegisterInput, RegisterPolicy } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { API_ERROR_CODES, type ApiError, toApiError } from '../../core/errors'
import { storeSignupBonus } from '../../core/flags/handoffs'
import { type IdempotentSubmission, reuseIdempotentAction } from '../../core/idempotency'
import { forgetRememberedAccount } from '../../core/session/account'
import { IS_DEMO } from '../../core/settings'
import { getDeviceId } from '../../shell/kit/device/deviceIdentity'
import { leaveSignIn } from '../../shell/kit/routing/leaveSignIn'
import { inviteCodeFromHash } from '../../shell/kit/routing/route'
import { isValidEmail } from './accountRules'
import { type RegisterErrors, type RegisterForm, registerErrors, registerInput } from './registerForm'
import { useEmailCode } from './useEmailCode'

const PLAIN_POLICY: RegisterPolicy = { emailVerificationRequired: false, mailConfigured: false }
const MAIL_POLICY: RegisterPolicy = { emailVerificationRequired: true, mailConfigured: true }

const CODE_SENT_TEXTS = IS_DEMO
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

/** The registration form: what it holds, what is wrong with it, and its way to the backend. */
export function useRegistration() {
  const api = useApi()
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
      leaveSignIn()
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

  return {
    form,
    edit,
    errors,
    failure,
    isBusy,
    /** Null until the backend has said how accounts are made. */
    usesMail: policy && usesMail,
    isPrefilled: prefilledCode !== null && !errors.inviteCode,
    emailCode,
    requestCode,
    register,
  }
}
