import type { RegisterInput } from '../../core/api/types'
import { isSixDigits, isValidAccount, isValidEmail, MIN_PASSWORD_LENGTH } from './accountRules'

export interface RegisterForm {
  readonly inviteCode: string
  readonly account: string
  readonly emailCode: string
  readonly password: string
  readonly confirmation: string
  readonly displayName: string
  readonly agrees: boolean
}

/** Text keys, or the backend's own words, by the field they stand under. */
export type RegisterErrors = {
  readonly [Field in Exclude<keyof RegisterForm, 'displayName'>]?: string | undefined
}

/** Everything that is wrong with the form, all at once. */
export function registerErrors(form: RegisterForm, usesMail: boolean): RegisterErrors {
  return {
    ...(form.inviteCode.trim() === '' && { inviteCode: '请输入邀请码' }),
    ...(usesMail ? mailErrors(form) : accountErrors(form)),
    ...passwordErrors(form.password, form.confirmation),
    ...(!form.agrees && { agrees: '请先勾选同意《用户协议》与《隐私政策》' }),
  }
}

function mailErrors({ account, emailCode }: RegisterForm): RegisterErrors {
  return {
    ...(!isValidEmail(account) && { account: '请输入有效的邮箱地址' }),
    ...(!isSixDigits(emailCode) && { emailCode: '请填写 6 位邮箱验证码' }),
  }
}

function accountErrors({ account }: RegisterForm): RegisterErrors {
  return isValidAccount(account) ? {} : { account: '账号需为 2-32 位用户名（中英文、数字、._-）或有效邮箱' }
}

function passwordErrors(password: string, confirmation: string): RegisterErrors {
  if (password.length < MIN_PASSWORD_LENGTH) return { password: '密码至少 10 位' }
  return confirmation === password ? {} : { confirmation: '两次输入的密码不一致' }
}

export function registerInput(form: RegisterForm, usesMail: boolean): RegisterInput {
  const displayName = form.displayName.trim()
  return {
    inviteCode: form.inviteCode.trim(),
    email: form.account.trim(),
    password: form.password,
    ...(displayName && { displayName }),
    ...(usesMail && { emailCode: form.emailCode.trim() }),
  }
}
