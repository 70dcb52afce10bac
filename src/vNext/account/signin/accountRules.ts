/** One "@" with something before it, and after it a dot that is neither the first nor the last character. */
const EMAIL_PATTERN = /^[^\s@]+@[^\s@]+\.[^\s@]+$/
const ACCOUNT_NAME_PATTERN = /^[A-Za-z0-9\u4e00-\u9fa5._-]{2,32}$/

export const MIN_PASSWORD_LENGTH = 10

export const isValidEmail = (text: string): boolean => EMAIL_PATTERN.test(text.trim())

/** An account is a user name, or an e-mail address as soon as it holds an "@". */
export function isValidAccount(text: string): boolean {
  const account = text.trim()
  return account.includes('@') ? isValidEmail(account) : ACCOUNT_NAME_PATTERN.test(account)
}

export const isSixDigits = (text: string): boolean => /^\d{6}$/.test(text.trim())

/** The code as it is being typed: pasted blanks and letters fall out. */
export const codeDigits = (text: string): string => text.replace(/\D/g, '').slice(0, 6)
