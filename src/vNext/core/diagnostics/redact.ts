const MARK = '[REDACTED]'

/** Names of fields whose value is a secret, wherever they turn up. */
export const SENSITIVE_KEY_PATTERN = [
  'token',
  'credential',
  'cookie',
  '(?:access|refresh|id|session|auth|receipt)_?token',
  '\\w{0,20}password',
  '(?:e?mail|sms|verification|recharge|redeem|invite)_?code',
  'passwd',
  'authorization',
  '(?:x-)?api[_-]?key',
  'client_?secret',
  'secret(?:_?(?:id|key))?',
  'private_?key',
].join('|')

const KEY = `(?:${SENSITIVE_KEY_PATTERN})`

type Rule = readonly [pattern: RegExp, replacement: string]

/** The order matters: tokens of a known form go first, then whatever stands behind a telling name. */
const RULES: readonly Rule[] = [
  [/-----BEGIN (?:(?:RSA|EC|OPENSSH) )?PRIVATE KEY-----[\s\S]*/gi, MARK],
  [/\b(Bearer\s+)[\w.~+/=-]{8,}/gi, `$1${MARK}`],
  [/\b(Basic\s+)[a-z\d+/=]{8,}/gi, `$1${MARK}`],
  // A JSON Web Token: its first part always begins with the encoded `{"`.
  [/\beyJ[\w-]{6,}\.[\w-]{6,}\.[\w-]{6,}/g, MARK],
  [/\b(?:sk|pk|rk|ak|gsk|hf|r8|xai|nvapi|pplx|tvly|glpat|whsec|gh[a-z]|xox[a-z])[-_][\w-]{8,}/gi, MARK],
  [/\bqc_live_[\w-]{6,}/g, MARK],
  [/\b(?:AKIA|ASIA|AKID|LTAI|AIza)[\w-]{16,}/g, MARK],
  [/\b[\da-f]{32}\.\w{16}\b/g, MARK],
  // Recharge codes, invite codes and temporary passwords; class names look the same, but have no digits.
  [/\bqc(?=[a-z-]{0,60}\d)(?:-[ri]-[a-z\d-]{8,40}|(?:-[a-z\d]{3,12}){2,5})\b/gi, MARK],
  // What came by mail; other codes in quotes are words.
  [/(\bcode\\?["']\s*:\s*\\?["'])\d{4,8}\b/gi, `$1${MARK}`],
  // The password in `scheme://user:password@host`.
  [/([a-z][a-z\d+.-]{0,20}:\/\/[^:\s/@]*:)[^@\s/]+@/gi, `$1${MARK}@`],
  [/([?&](?:(?:access|refresh|id)_?token|token|api[_-]?key|password|secret|key)=)[^&#\s]+/gi, `$1${MARK}`],
  [/\b((?:__Host-)?qc_refresh|refresh_token|session|sessionid)=[^;,\s]+/gi, `$1=${MARK}`],
  // Quoted pairs; a text that was cut off may lack the closing quote.
  [
    new RegExp(`((["'])${KEY}\\2\\s*:\\s*)(["'])(?:\\\\[\\s\\S]|(?!\\3)[^\\\\])*(\\3|\\\\?$)`, 'gi'),
    `$1$3${MARK}$4`,
  ],
  // The same inside JSON that was put into JSON once more, where every quote is escaped.
  [new RegExp(`(\\\\"${KEY}\\\\"\\s*:\\s*\\\\")[\\s\\S]*?((?<!\\\\)\\\\"|$)`, 'gi'), `$1${MARK}$2`],
  // Unquoted pairs, up to the next `name:` or `name=`, or to the end of the line.
  [
    new RegExp(
      `\\b(${KEY}[ \\t]*[:=][ \\t]*)[^\\r\\n]+?` +
        '(?=(?:[ \\t]{0,8}[;,&][ \\t]{0,8}|[ \\t])[a-z][\\w.-]{0,63}[:=]|[\\r\\n]|$)',
      'gi',
    ),
    `$1${MARK}`,
  ],
]

/** The beginning of a text without the secrets it may carry. */
export function redactedExcerpt(value: unknown, maxLength: number): string {
  // A secret that the last cut divides would escape the rules. What lies far behind it need not be read.
  return redactSecrets(String(value ?? '').slice(0, 4 * maxLength)).slice(0, maxLength)
}

export function redactSecrets(value: unknown): string {
  return RULES.reduce(
    (text, [pattern, replacement]) => text.replace(pattern, replacement),
    String(value ?? ''),
  )
}
