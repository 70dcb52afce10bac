import { beforeEach, expect, it, vi } from 'vitest'
import { getDeviceId, getDeviceLabel } from './deviceIdentity'

const device = vi.hoisted(() => ({ getInfo: vi.fn(), getId: vi.fn() }))
vi.mock('@capacitor/device', () => ({ Device: device }))

const inShell = (platform: string) =>
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true, getPlatform: () => platform })

beforeEach(() => {
  vi.unstubAllGlobals()
})

it.each([
  ['ios', { manufacturer: 'Apple', model: 'Apple' }, '栖川 App · iOS · Apple'],
  ['android', { manufacturer: 'Xiaomi', model: 'Mi\u000014 ' }, '栖川 App · Android · Xiaomi Mi 14'],
  [
    'android',
    { manufacturer: 'm'.repeat(60), model: 'n'.repeat(60) },
    `栖川 App · Android · ${'m'.repeat(40)} ${'n'.repeat(36)}`,
  ],
  ['android', {}, '栖川 App · Android'],
  ['android', null, '栖川 App · Android'],
  ['harmony', { model: 'Pura' }, '栖川 App · App · Pura'],
])('names the device after the shell and its maker: %s %o', async (platform, info, label) => {
  inShell(platform)
  device.getInfo.mockResolvedValue(info)
  expect(await getDeviceLabel()).toBe(label)
})

it('has a name but no identifier for a browser', async () => {
  expect([await getDeviceLabel(), await getDeviceId()]).toEqual(['Web · 浏览器', undefined])
})

it('keeps nobody waiting for a plugin that stays silent', async () => {
  inShell('ios')
  vi.stubGlobal('setTimeout', (giveUp: () => void) => giveUp())
  for (const ask of [device.getInfo, device.getId]) ask.mockReturnValueOnce(new Promise(() => {}))
  expect([await getDeviceLabel(), await getDeviceId()]).toEqual(['栖川 App · iOS', undefined])
})

it('gives no identifier where the shell has none', async () => {
  inShell('ios')
  device.getId
    .mockResolvedValueOnce({ identifier: ' ab ' })
    .mockResolvedValueOnce({ identifier: ' ' })
    .mockRejectedValueOnce(new Error('no'))
  expect([await getDeviceId(), await getDeviceId(), await getDeviceId()]).toEqual([
    'ab',
    undefined,
    undefined,
  ])
})
