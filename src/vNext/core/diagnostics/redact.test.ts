import { describe, expect, it } from 'vitest'
import { redactSecrets } from './redact'

// Assembled here, so that no scanner takes a sample for a leaked key.
const jwt = ['eyJhbGciOiJIUzI1NiJ9', 'eyJzdWIiOiIxMjMifQ', 'SflKxwRJSMeKKF2QT4'].join('.')
const pem = (kind: string) => `-----BEGIN ${kind}PRIVATE KEY-----`

describe('redactSecrets', () => {
  it.each([
    ['a private key and all behind it', `${pem('RSA ')}\nMIIE\nrest`, '[REDACTED]'],
    ['a bearer token in a sentence', 'sent Bearer abcdef123456 twice', 'sent Bearer [REDACTED] twice'],
    ['an authorization line as a whole', 'Authorization: Bearer abcdef123456', 'Authorization: [REDACTED]'],
    ['a web token', `got ${jwt} back`, 'got [REDACTED] back'],
    ['a vendor key', 'key sk-abcdefgh1234 refused', 'key [REDACTED] refused'],
    ['a developer key', 'key qc_live_PLUMabcdef refused', 'key [REDACTED] refused'],
    ['a key of another maker', `key ${'gsk'}_abcdefgh1234 refused`, 'key [REDACTED] refused'],
    ['a recharge code', 'QC-PLUM-8391 was used', '[REDACTED] was used'],
    ['a recharge code of a batch', 'QC-R-7FKD9MPX2A was used', '[REDACTED] was used'],
    ['a temporary password', 'sign in with qc-ab3d-efgh-x9yz', 'sign in with [REDACTED]'],
    [
      'a code from a mail',
      '{"code":"908172","emailCode":"9"}',
      '{"code":"[REDACTED]","emailCode":"[REDACTED]"}',
    ],
    ['the key of an erasure receipt', '{"receiptToken":"abc"}', '{"receiptToken":"[REDACTED]"}'],
    ['a cloud key id', `id ${'AKIA'}ABCDEFGH12345678 refused`, 'id [REDACTED] refused'],
    ['a password in an address', 'at ftp://ann:s3cret@host/a', 'at ftp://ann:[REDACTED]@host/a'],
    ['a password without a user', 'at redis://:s3cret@host', 'at redis://:[REDACTED]@host'],
    ['a query parameter', 'GET /a?key=abc&page=2#top', 'GET /a?key=[REDACTED]&page=2#top'],
    ['a cookie pair', '__Host-qc_refresh=abc; theme=dark', '__Host-qc_refresh=[REDACTED]; theme=dark'],
    ['a quoted pair, escapes included', '{"password":"a\\"b","n":1}', '{"password":"[REDACTED]","n":1}'],
    ['a quoted pair without its end', '{"newPassword":"abc\\', '{"newPassword":"[REDACTED]\\'],
    [
      'a pair in JSON within JSON',
      '{"body":"{\\"secret\\":\\"abc\\"}"}',
      '{"body":"{\\"secret\\":\\"[REDACTED]\\"}"}',
    ],
    ['an unquoted pair, up to the next one', 'token=a b c, page=2', 'token=[REDACTED], page=2'],
    ['an unquoted pair, up to the end of its line', 'x-api-key: a b\nnext', 'x-api-key: [REDACTED]\nnext'],
  ])('hides %s', (_, text, expected) => {
    expect(redactSecrets(text)).toBe(expected)
  })

  it.each([
    '模型 gpt 不可用',
    'tokens: 128',
    'div.qc-chat-list {"code":"NOT_FOUND"}',
    'https://example.com:8080/a?page=2',
    'Unexpected token < in JSON',
  ])('leaves "%s" alone', text => {
    expect(redactSecrets(text)).toBe(text)
  })

  it('reads a long text in a time that grows with its length alone', () => {
    const startedAt = performance.now()
    redactSecrets(`${'a'.repeat(300_000)}${' '.repeat(300_000)}token=${'b '.repeat(100_000)}`)
    expect(performance.now() - startedAt).toBeLessThan(2000)
  })
})
