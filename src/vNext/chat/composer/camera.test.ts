import { describe, expect, it, vi } from 'vitest'
import { cameraTempFilePath, isShellLocalFileUrl, isUserCancelError, normalizeCameraMime } from './camera'

const platform = vi.hoisted(() => ({ name: 'android-app' }))
vi.mock('../../core/device/platform', async load => ({
  ...(await load<object>()),
  getNativePlatform: () => platform.name,
}))

describe('photos from the shell', () => {
  it.each([
    ['jpg', '', 'image/jpeg'],
    ['png', 'image/heic', null],
    ['heic', 'IMAGE/PNG; q=1', 'image/png'],
    ['gif', '', null],
  ])('%s reported as "%s" is %s', (format, reported, mime) => {
    expect(normalizeCameraMime(format, reported)).toBe(mime)
  })

  it('tells a changed mind from a fault', () => {
    expect(isUserCancelError(new Error('User cancelled photos app'))).toBe(true)
    expect(isUserCancelError(new Error('Cancelled by system'))).toBe(false)
  })

  const android = '/data/user/0/cn.qichuan/cache/JPEG_20260101_1.jpg'
  // Where the camera plugin for Android puts its photos.
  const taken = '/storage/emulated/0/Android/data/cn.qichuan/files/Pictures/JPEG_20260101_120000_7.jpg'
  const served = (path: string) => `https://localhost/_capacitor_file_${path}`
  it.each([
    ['android-app', `file://${android}`, served(android), true],
    ['android-app', `file://${taken}`, served(taken), true],
    ['android-app', `file://${android}`, served('/data/user/0/cn.qichuan/cache/JPEG_2.jpg'), false],
    [
      'android-app',
      'file:///data/user/0/a/files/JPEG_1.jpg',
      served('/data/user/0/a/files/JPEG_1.jpg'),
      false,
    ],
    ['android-app', `file://host${android}`, served(android), false],
    ['android-app', `file://${android}?x`, served(android), false],
    ['android-app', `file://${android}`, `https://evil.cn/_capacitor_file_${android}`, false],
    [
      'ios-app',
      'file:///private/var/App/tmp/photo-1.jpg',
      'capacitor://localhost/_capacitor_file_/private/var/App/tmp/photo-1.jpg',
      true,
    ],
    [
      'ios-app',
      'file:///App/Documents/photo-1.jpg',
      'capacitor://localhost/_capacitor_file_/App/Documents/photo-1.jpg',
      false,
    ],
  ])('on %s deletes only its own leftovers: %s', (name, path, webPath, isOurs) => {
    platform.name = name
    expect(cameraTempFilePath({ path, webPath })).toBe(isOurs ? path : null)
  })

  it('reads from the device alone', () => {
    expect(isShellLocalFileUrl('http://localhost/_capacitor_file_/a.jpg')).toBe(true)
    for (const address of [
      'http://user@localhost/_capacitor_file_/a',
      'http://localhost/a',
      'file:///a',
      'x',
    ]) {
      expect(isShellLocalFileUrl(address)).toBe(false)
    }
  })
})
