import { expect, it } from 'vitest'
import { installTargetFor, isGetAppSnoozeOver } from './installTarget'

it.each([
  ['Mozilla/5.0 (iPad; CPU OS 18_0 like Mac OS X)', false, 'ios'],
  ['Mozilla/5.0 (Linux; Android 15; Pixel 9)', false, 'android'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X)', true, undefined],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 15_0)', false, undefined],
])('offers the app for %s (stand-alone: %s)', (agent, standalone, platform) => {
  expect(installTargetFor(agent, standalone, true)?.platform).toBe(platform)
})

it.each([
  [null, true],
  ['soon', true],
  ['1000', false],
  [String(1000 - 7 * 86_400_000), true],
])('knows whether a banner closed at %s may return', (stored, over) => {
  expect(isGetAppSnoozeOver(stored, 1000)).toBe(over)
})
