/*
 * Checks that the encoding is found by a UTF-16 byte-order mark or, without one, by how badly the
 * bytes break as UTF-8.
 */
import { expect, it } from 'vitest'
import { decodeTextBytes } from './decodeText'

it.each([
  [new TextEncoder().encode('\ufeff栖川'), 'utf-8'],
  [new Uint8Array([0xc6, 0xdc, 0xb4, 0xa8]), 'gb18030'],
  [new Uint8Array([0xff, 0xfe, 0x16, 0x68, 0xdd, 0x5d]), 'utf-16'],
  [new Uint8Array([0xfe, 0xff, 0x68, 0x16, 0x5d, 0xdd]), 'utf-16'],
])('decodes text without its byte-order mark: %j is %s', (bytes, encoding) => {
  expect(decodeTextBytes(bytes)).toEqual({ text: '栖川', encoding })
})

it('keeps a UTF-8 text with a broken byte', () => {
  const bytes = new TextEncoder().encode('栖川，临水而居。x')
  // Overwrites the one-byte 'x'. One broken character among nine outside ASCII stays under the
  // one-in-five limit, so GB18030 is not tried.
  bytes[bytes.length - 1] = 0xff
  expect(decodeTextBytes(bytes).text).toBe('栖川，临水而居。\ufffd')
})
