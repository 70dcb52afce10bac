export { randomUuid } from '../../core/idempotency'

/** Without I, O, 0 and 1, which are easily mistaken for one another. */
const CODE_LETTERS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

export function randomCode(length: number): string {
  const bytes = crypto.getRandomValues(new Uint8Array(length))
  return Array.from(bytes, byte => CODE_LETTERS.charAt(byte % CODE_LETTERS.length)).join('')
}
