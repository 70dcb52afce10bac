import { afterEach, expect, it, vi } from 'vitest'
import { getClientPlatform, getNativePlatform, isNativeApp } from './platform'

afterEach(() => {
  vi.unstubAllGlobals()
})

const fail = () => {
  throw new Error('the bridge is gone')
}

it.each([
  ['a browser', undefined, [false, 'web', 'browser']],
  [
    'a browser with the library',
    { isNativePlatform: () => false, getPlatform: () => 'web' },
    [false, 'web', 'browser'],
  ],
  ['an iPhone', { isNativePlatform: () => true, getPlatform: () => 'iOS' }, [true, 'ios-app', 'ios-app']],
  [
    'Android',
    { isNativePlatform: () => true, getPlatform: () => 'android' },
    [true, 'android-app', 'android-apk'],
  ],
  [
    'an unknown shell',
    { isNativePlatform: () => true, getPlatform: fail },
    [true, 'native-app', 'android-apk'],
  ],
  ['a broken bridge', { isNativePlatform: fail }, [false, 'web', 'browser']],
])('tells where the page runs: %s', (_, bridge, expected) => {
  vi.stubGlobal('Capacitor', bridge)
  expect([isNativeApp(), getNativePlatform(), getClientPlatform()]).toEqual(expected)
})
