import { expect, test } from 'vitest'
import { dataUrlToBlob } from './blobs'

test.each([
  ['data:image/png;base64,QUI=', 'image/png', 'AB'],
  ['data:text/plain;charset=utf-8;BASE64,QUI=', 'text/plain', 'AB'],
  ['data:image/svg+xml;charset=utf-8,%3Ca%3E,b', 'image/svg+xml', '<a>,b'],
  ['data:,x', 'application/octet-stream', 'x'],
])('reads the data URL %s', async (url, type, text) => {
  const blob = dataUrlToBlob(url)
  expect([blob.type, await blob.text()]).toEqual([type, text])
})
