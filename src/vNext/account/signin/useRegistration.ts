import { useEffect, useRef, useState } from 'react'
import type { ErrorCode } from '../../core/api/errorCodes'
import type { RegisterInput, RegisterPolicy } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { API_ERROR_CODES } from '../../core/errors'
import { storeSignupBonus } from '../../core/flags/handoffs'
import { forgetRememberedAccount } from '../../core/session/account'
import { IS_DEMO } from '../../core/settings'
import { isInDoubt } from '../../shell/kit/data/doubt'
import { useAction } from '../../shell/kit/data/useAction'
import { getDeviceId } from '../../shell/kit/device/deviceIdentity'
import { leaveSignIn } from '../../shell/kit/routing/leaveSignIn'
import { inviteCodeFromHash } from '../../shell/kit/routing/route'
import { isValidEmail } from './accountRules'
import { forgetCodeRequest, noteCodeRequest, readCodeRequest } from './codeRequest'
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

const INVITE_USED_HERE = '邀请码不可用。刚才那次注册可能已经成功，请先直接登录试试'

/** The refusals that belong to one field of the form. */
const FIELD_REFUSALS: Readonly<Partial<Record<ErrorCode, keyof RegisterErrors>>> = {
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
  const [asked] = useState(readCodeRequest)
  const [form, setForm] = useState<RegisterForm>({
    inviteCode: prefilledCode ?? asked.inviteCode,
    account: asked.email,
    emailCode: '',
    password: '',
    confirmation: '',
    displayName: '',
    agrees: false,
  })
  const [errors, setErrors] = useState<RegisterErrors>({})
  // Asked for once: the same form is sent again exactly as it was.
  const deviceId = useRef<Promise<string | undefined>>(undefined)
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
      if (name !== 'agrees') submission.clearError()
      if (name === 'account') emailCode.reset()
    }

  const requestCode = () => {
    const isValid = isValidEmail(form.account)
    // That there was no code yet would hide how the request went.
    setErrors(shown => ({
      ...shown,
      account: isValid ? undefined : '请输入有效的邮箱地址',
      emailCode: undefined,
    }))
    if (!isValid) return
    noteCodeRequest({ email: form.account, inviteCode: form.inviteCode })
    void emailCode.send(form.account)
  }

  /** An earlier attempt had no answer. */
  const mayBeRegistered = useRef(false)
  const submission = useAction({
    // Registering signs the user in, which rebuilds the page before the call returns: everything below runs on.
    send: async (input: RegisterInput, key) => {
      deviceId.current ??= getDeviceId()
      const deviceFingerprint = await deviceId.current
      const result = await api.auth.register(
        { ...input, ...(deviceFingerprint && { deviceFingerprint }) },
        key,
      )
      if (result.signupBonusMicrounits) storeSignupBonus(result.signupBonusMicrounits)
      forgetRememberedAccount()
      forgetCodeRequest()
      leaveSignIn()
    },
    key: { name: 'register', life: 'unchanged' },
    onFail: error => {
      const { code, message } = error
      if (isInDoubt(error)) mayBeRegistered.current = true
      if (code === 'EMAIL_REQUIRED' || code === 'EMAIL_CODE_REQUIRED') setPolicy(MAIL_POLICY)
      const field = FIELD_REFUSALS[code]
      const isUsedHere = field === 'inviteCode' && mayBeRegistered.current
      if (field) setErrors({ [field]: isUsedHere ? INVITE_USED_HERE : message })
      return field !== undefined
    },
    inline: true,
  })
  const register = () => {
    if (!policy) return
    const found = registerErrors(form, usesMail)
    setErrors(found)
    if (Object.keys(found).length === 0) submission.run(registerInput(form, usesMail))
  }

  return {
    form,
    edit,
    errors,
    failure: submission.error,
    isBusy: submission.busy,
    /** Null until the backend has said how accounts are made. */
    usesMail: policy && usesMail,
    isPrefilled: prefilledCode !== null && !errors.inviteCode,
    emailCode,
    requestCode,
    register,
  }
}
