// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { APP_BUILD } from '../../../core/diagnostics/log'
import { openTestPart } from '../../../testing/openTestPart'
import { minimizeApp } from '../device/appLifecycle'
import { runBackAction } from '../routing/backTarget'
import { UpdateSheet } from './UpdateSheet'
import { useUpdateStore } from './updateStore'

const offered = vi.hoisted(() => ({ code: 200, name: '2.0.0', apk: '', minCode: 0 }))
vi.mock('./updatePrompt', () => {
  const prompt = { entry: offered, open: true }
  const nothing = () => {}
  return {
    createUpdatePrompter: () => ({
      read: () => prompt,
      subscribe: () => nothing,
      start: () => nothing,
      skip: nothing,
    }),
  }
})
vi.mock('../device/appLifecycle', () => ({ minimizeApp: vi.fn(), onAppResume: () => () => {} }))

it.each([
  ['closes an offer', APP_BUILD.code, false, 0],
  ['leaves the app where the update is forced', APP_BUILD.code + 1, false, 1],
  ['leaves the app while an update is downloaded', APP_BUILD.code, true, 1],
])('"back" %s', async (_case, minCode, installing, timesLeft) => {
  offered.minCode = minCode
  useUpdateStore.setState({ installing })
  vi.mocked(minimizeApp).mockClear()
  await openTestPart(<UpdateSheet />)
  expect(runBackAction('/chat', new URLSearchParams())).toBe(true)
  expect(minimizeApp).toHaveBeenCalledTimes(timesLeft)
})
