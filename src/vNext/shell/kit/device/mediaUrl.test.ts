// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { createMediaUrl } from './mediaUrl'

it.each([
  ['image/png', 'image/png'],
  ['video/mp4', 'video/mp4'],
  ['text/html', 'application/octet-stream'],
  ['image/svg+xml;charset=utf-8', 'data:image/svg+xml'],
  ['', 'application/octet-stream'],
])('gives a file of the type "%s" an address that runs nothing', async (type, expected) => {
  Object.assign(URL, { createObjectURL: vi.fn((blob: Blob) => blob.type) })
  const address = await createMediaUrl(new Blob(['<script>'], { type }))
  expect(address.slice(0, expected.length)).toBe(expected)
})
