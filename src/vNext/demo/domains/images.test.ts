import { expect, test } from 'vitest'
import type { MockScenarioId } from '../../core/demo/scenarios'
import { createStillClock } from '../engine/clock'
import { HOUR_MS } from '../engine/days'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

function open(scenario: MockScenarioId = 'normal') {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  return { clock, state, api: createMockQichuanApi({ clock, state, getScenario: () => scenario }) }
}

const PROMPT = '雨后的竹林'

test('a generation is paid once, noted and listed first', async () => {
  const { api, state } = open()
  const before = state.wallet.availableMicrounits
  const body = { model: 'nano-banana', prompt: ` ${PROMPT} `, n: 2, size: '1024x768' }
  const [made, again] = await Promise.all([api.images.generate(body, 'k'), api.images.generate(body, 'k')])

  expect(again).toEqual(made)
  expect(made).toMatchObject({
    usage: { costMicrounits: 600_000, imageCount: 2 },
    wallet: { availableMicrounits: before - 600_000 },
  })
  expect(made.wallet).not.toHaveProperty('displayAvailable')
  expect(made.items[0]).toMatchObject({ prompt: PROMPT, size: '1024x768', costMicrounits: 300_000 })
  expect(state.gallery.slice(0, 2)).toEqual(made.items)
  expect(state.ledger[0]).toMatchObject({
    type: 'settle',
    amountMicrounits: -600_000,
    referenceId: made.requestId,
    description: '文生图 ×2',
  })
  expect(state.usage[0]).toMatchObject({ requestId: made.requestId, costMicrounits: 600_000 })
})

test.each<[code: string, scenario: MockScenarioId, body: { model?: string; n?: number }]>([
  ['UPSTREAM_ERROR', 'error', { model: 'none' }],
  ['NOT_FOUND', 'insufficient', { model: 'none' }],
  ['MODEL_NO_IMAGE', 'insufficient', { model: 'deepseek-v3.2' }],
  ['INSUFFICIENT_BALANCE', 'insufficient', {}],
  ['INVALID_IMAGE_COUNT', 'normal', { n: -1 }],
])('a generation refused with %s changes nothing', async (code, scenario, body) => {
  const { api, state } = open(scenario)
  const before = structuredClone(state)
  const generation = api.images.generate({ model: 'nano-banana', prompt: PROMPT, ...body }, 'k')
  await expect(generation).rejects.toMatchObject({ code })
  expect(state).toEqual(before)
})

test('the list goes on after its cursor, and drops what has expired', async () => {
  const { api, clock } = open()
  await api.images.generate({ model: 'nano-banana', prompt: PROMPT, n: 2 }, 'k')
  const first = await api.images.list()
  expect(first.items).toHaveLength(4)
  const rest = await api.images.list({ cursor: String(first.nextCursor) })
  expect(rest).toMatchObject({ items: [{ id: 'img-demo-003' }], nextCursor: null })

  clock.advance(HOUR_MS)
  expect((await api.images.list({ limit: 9 })).items.map(({ id }) => id)).not.toContain('img-demo-001')
  await expect(api.images.content('img-demo-001')).rejects.toMatchObject({ code: 'NOT_FOUND' })
  await expect(api.images.sync('img-demo-001')).rejects.toMatchObject({ code: 'IMAGE_NOT_FOUND' })
})

test('syncing prolongs a picture once', async () => {
  const { api, clock } = open()
  const synced = await api.images.sync('img-demo-001')
  expect(Date.parse(String(synced.expiresAt)) - clock.now()).toBe(72 * HOUR_MS)
  clock.advance(HOUR_MS)
  expect(await api.images.sync('img-demo-001')).toEqual(synced)
})

test('the edited final form becomes a picture of its own, once', async () => {
  const { api, state } = open()
  const finalImageDataUrl = 'data:image/webp;base64,UklGRg=='
  const edited = await api.images.sync('img-demo-002', { finalImageDataUrl })
  expect(edited).toMatchObject({ sourceImageId: 'img-demo-002', url: finalImageDataUrl })
  expect(await api.images.sync('img-demo-002', { finalImageDataUrl })).toEqual(edited)
  expect(state.gallery.map(({ id }) => id).filter(id => id === edited.id)).toHaveLength(1)

  const tooLarge = `data:image/png;base64,${'A'.repeat(((8 * 1024 * 1024 + 4) / 3) * 4)}`
  for (const url of ['data:image/gif;base64,R0lG', 'data:image/png;base64,A===', tooLarge]) {
    await expect(api.images.sync('img-demo-002', { finalImageDataUrl: url })).rejects.toMatchObject({
      code: 'INVALID_IMAGE',
    })
  }
})

test('a picture and a video give their bytes until they are removed', async () => {
  const { api } = open()
  const picture = await api.images.openContent('img-demo-002')
  const blob = await picture.read()
  expect(blob).toMatchObject({ type: 'image/jpeg', size: picture.declaredSize })
  expect(await api.images.content('vid-demo-001')).toMatchObject({ type: 'video/mp4' })

  await api.images.remove('vid-demo-001')
  expect((await api.videos.list()).items).toEqual([])
  await expect(api.images.remove('vid-demo-001')).rejects.toMatchObject({ message: '图片不存在' })
})
