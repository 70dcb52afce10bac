// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest'
import type { NativeSse } from '../../core/device/nativeSse'
import { openTestPart } from '../../testing/openTestPart'
import { HtmlPreviewOverlay } from './HtmlPreviewOverlay'

const shell = vi.hoisted((): { plugin: NativeSse } => ({ plugin: {} }))
vi.mock('../../core/device/nativeSse', () => ({ loadNativeSse: async () => shell.plugin }))
afterEach(() => {
  vi.unstubAllGlobals()
})

const says = (mainFrameOnly: boolean): NativeSse => ({ getFrameRules: async () => ({ mainFrameOnly }) })

it.each([
  ['a browser', null, 'allow-scripts'],
  ['an iPhone application that keeps frames from its plugins', says(true), 'allow-scripts'],
  ['one that does not', says(false), ''],
  ['one that does not say', {}, ''],
])('lets the page of an answer run its scripts in %s, or not', async (_place, plugin, sandbox) => {
  if (plugin) vi.stubGlobal('webkit', { messageHandlers: { bridge: {} } })
  shell.plugin = plugin ?? {}
  const code = '<h1>栖川</h1><script>alert(1)</script>'
  const page = await openTestPart(<HtmlPreviewOverlay code={code} onClose={() => {}} />)
  await page.until(() => document.querySelector('iframe'))
  const frame = document.querySelector('iframe')
  expect([frame?.getAttribute('sandbox'), frame?.srcdoc]).toEqual([sandbox, sandbox ? '' : code])
})
