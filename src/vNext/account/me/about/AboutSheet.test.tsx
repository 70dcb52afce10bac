// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest'
import * as updates from '../../../shell/kit/update'
import { openTestPart } from '../../../testing/openTestPart'
import { AboutSheet } from './AboutSheet'

vi.mock('../../../shell/kit/update', { spy: true })

afterEach(() => vi.unstubAllGlobals())

const UPDATE = { code: 200, name: '2.0.0', apk: 'https://example.com/downloads/qichuan.apk' }

it('offers updates inside the phone shell, and closes once one is installed', async () => {
  const onClose = vi.fn()
  const sheet = <AboutSheet open onClose={onClose} onOpenChangelog={() => {}} />
  const browser = await openTestPart(sheet)
  expect(browser.has('检查更新')).toBe(false)
  await browser.close()

  vi.stubGlobal('Capacitor', { isNativePlatform: () => true, getPlatform: () => 'android' })
  const { click, until } = await openTestPart(sheet)
  vi.mocked(updates.fetchUpdateManifest).mockRejectedValueOnce(new Error('no network'))
  await click('检查更新')
  await until('更新清单校验或网络请求失败')

  vi.mocked(updates.fetchUpdateManifest).mockResolvedValue(null)
  vi.mocked(updates.pickAvailableUpdate).mockResolvedValueOnce(UPDATE)
  await click('重试')
  await until('发现新版本 v2.0.0')
  vi.mocked(updates.installUpdate).mockRejectedValueOnce(new Error('bad package'))
  await click('下载新版本')
  expect(onClose).not.toHaveBeenCalled()
  vi.mocked(updates.installUpdate).mockResolvedValueOnce()
  await click('下载新版本')
  expect(updates.installUpdate).toHaveBeenLastCalledWith(UPDATE)
  expect(onClose).toHaveBeenCalledOnce()
})
