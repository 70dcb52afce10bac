/*
 * Tests the video part of the demo API from outside: single tasks, reference pictures, samples,
 * and series with their storyboards and films. Each test builds its own API on a fresh state
 * through `open` or `openSeries`, so no money, key or task passes from one to another. The clock
 * stands still unless a test advances it, and work moves on by polling. Since the state is shared
 * with the API, tests can read wallet and ledger directly, or set them up.
 */
import { describe, expect, test } from 'vitest'
import type { ComposeInput, VideoGenerationInput } from '../../core/api/types'
import { createStillClock } from '../engine/clock'
import { HOUR_MS } from '../engine/days'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

const [FAST, FULL_HD, TWO_K] = ['sd_2.0_fast_special_720p', 'sd_2.0_special_1080p', 'sd_2.0_special_2k']
const VOICE = 'demo-tts-standard'
const PNG = 'data:image/png;base64,iVBORw0KGgo='

function open() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  const api = createMockQichuanApi({ clock, state })
  // Gives each submission a key of its own; under a shared key a second wish would be taken for a
  // repetition of the first.
  let keys = 0
  const submit = async (wish: Partial<VideoGenerationInput> = {}) => {
    const { task } = await api.videos.generate(
      { model: FAST, prompt: '潮水退去的滩涂', seconds: 4, ...wish },
      `k${++keys}`,
    )
    return task
  }
  const finish = async (taskId: string) => {
    let result = await api.videos.task(taskId)
    // Ends without waiting, because each poll brings the task closer to its end.
    while (result.task.status === 'processing') result = await api.videos.task(taskId)
    return result
  }
  // Available money first, reserved second; the tests compare this pair as a whole.
  const money = () => [state.wallet.availableMicrounits, state.wallet.reservedMicrounits]
  return { api, clock, state, submit, finish, money }
}

describe('a video task', () => {
  // The cost of 3,000,000 moves from available to reserved on submission. Settling takes it out of
  // reserved and leaves available alone, which is why the settle entry has an amount of 0.
  test('holds its cost, takes two and three polls in turn, and settles', async () => {
    const { api, state, submit, money } = open()
    const [available = 0, reserved = 0] = money()
    const first = await submit()
    expect(first).toMatchObject({ status: 'processing', progress: 5, estimatedCostMicrounits: 3_000_000 })
    expect(money()).toEqual([available - 3_000_000, reserved + 3_000_000])

    const progressOf = async (id: string) => (await api.videos.task(id)).task.progress
    // Progress is the share of polls done: 1 of 2 gives 50 here, and for the second task 1 and 2
    // of 3 give 33 and 67.
    expect(await progressOf(first.id)).toBe(50)
    const { task, wallet } = await api.videos.task(first.id)
    expect(task).toMatchObject({
      status: 'succeeded',
      costMicrounits: 3_000_000,
      video: { size: '1280x720', url: expect.stringMatching(/^data:video\/mp4;base64,./) },
    })
    expect(task).not.toHaveProperty('progress')
    expect(wallet).toMatchObject({
      availableMicrounits: available - 3_000_000,
      reservedMicrounits: reserved,
    })
    expect((await api.videos.list()).items[0]).toEqual(task.video)
    // The ledger has its newest entry first, so the settlement stands before the reservation.
    expect(state.ledger.slice(0, 2)).toMatchObject([
      { type: 'settle', amountMicrounits: 0, description: '生成视频 4 秒' },
      { type: 'reserve', amountMicrounits: -3_000_000, description: '生成视频 4 秒 · 预扣冻结' },
    ])
    // Polling a finished task again returns the same task without a wallet, so nothing is settled
    // twice.
    expect(await api.videos.task(first.id)).toEqual({ task })

    const second = await submit()
    expect([await progressOf(second.id), await progressOf(second.id)]).toEqual([33, 67])
    expect((await api.videos.task(second.id)).task.status).toBe('succeeded')
    expect((await api.videos.tasks()).items).toHaveLength(2)
  })

  test('gives the money back when it fails', async () => {
    const { state, submit, finish, money } = open()
    const before = money()
    // The prompt decides the outcome: this one makes the task fail, where the default prompt of
    // `submit` succeeds.
    const { task } = await finish((await submit({ prompt: '一次失败的起跳' })).id)
    expect(task).toMatchObject({ status: 'failed', errorMessage: expect.stringContaining('本次未扣费') })
    expect(money()).toEqual(before)
    // The release carries the held amount with a plus sign, the counterpart of the negative
    // reserve entry.
    expect(state.ledger[0]).toMatchObject({ type: 'release', amountMicrounits: 3_000_000 })
    expect(state.videos).toHaveLength(1)
  })

  // Covers both ways in which a picture is lost. The first serves one task and is gone for the
  // same wish afterwards; the second was never used but has expired three hours later.
  test('uses its reference picture up', async () => {
    const { api, clock, submit, finish } = open()
    const { id: referenceImageId } = await api.videos.uploadReferenceImage(PNG)
    const wish = { model: FULL_HD, seconds: 5, referenceImageId }
    const task = await submit(wish)
    expect(task.fromImage).toBe(true)
    await finish(task.id)
    await expect(submit(wish)).rejects.toMatchObject({ code: 'VIDEO_REF_NOT_FOUND' })

    const late = await api.videos.uploadReferenceImage(PNG)
    clock.advance(3 * HOUR_MS)
    await expect(submit({ ...wish, referenceImageId: late.id })).rejects.toMatchObject({
      code: 'VIDEO_REF_NOT_FOUND',
    })
  })

  test('is the same request when it only spells out a default', async () => {
    const { api } = open()
    const body = { model: FAST, prompt: '晨雾', seconds: 4 }
    const first = await api.videos.generate(body, 'k')
    // Each added field holds what leaving it out means, so the request has to compare equal and
    // return the first result. Turning the audio off is a real difference, and the same key is
    // then refused.
    const again = { ...body, generateAudio: true, ratio: null, referenceImageId: '' }
    expect(await api.videos.generate(again, 'k')).toEqual(first)
    await expect(api.videos.generate({ ...body, generateAudio: false }, 'k')).rejects.toMatchObject({
      code: 'IDEMPOTENCY_KEY_REUSED',
    })
  })

  // Many rows break more than one rule, so the expected code also fixes the order of the checks.
  // An unknown model with an empty prompt has to report the model, and a blank prompt with 3
  // seconds the prompt. Reordering the checks breaks these rows even if every rule still holds.
  test.each<[code: string, wish: Partial<VideoGenerationInput>]>([
    ['NOT_FOUND', { model: 'none', prompt: '' }],
    ['MODEL_NO_VIDEO', { model: 'nano-banana', prompt: '' }],
    ['INVALID_PROMPT', { prompt: ' ', seconds: 3 }],
    ['PROMPT_BLOCKED', { prompt: '违规画面', seconds: 3 }],
    ['INVALID_SECONDS', { seconds: 4.5, referenceImageId: 'r' }],
    ['MODEL_NO_VIDEO_REF', { referenceImageId: 'r' }],
    ['MODEL_VIDEO_RATIO_UNSUPPORTED', { model: FULL_HD, ratio: '4:3' }],
    ['MODEL_VIDEO_RATIO_FIXED', { model: TWO_K, ratio: 'adaptive' }],
    ['MODEL_VIDEO_RATIO_IMAGE_AUTO', { model: FULL_HD, ratio: '1:1', referenceImageId: 'r' }],
    ['UPSTREAM_REJECTED', { model: FULL_HD }],
    ['VIDEO_REF_NOT_FOUND', { model: FULL_HD, seconds: 10, referenceImageId: 'r', seriesId: 's' }],
    ['SERIES_NOT_FOUND', { seriesId: 's', shotIndex: 1000 }],
    ['INVALID_SHOT_INDEX', { shotIndex: 0 }],
  ])('is refused with %s', async (code, wish) => {
    const { submit, state } = open()
    // A deep copy, as the state itself would change along with the API and always equal itself.
    // The comparison shows that a refusal leaves no task, hold or ledger entry behind.
    const before = structuredClone(state)
    await expect(submit(wish)).rejects.toMatchObject({ code })
    expect(state).toEqual(before)
  })

  test('names the lengths that its model can do', async () => {
    // The reference picture does not exist either, so this also shows that the length is checked
    // before the picture is looked up.
    const wish = { model: FULL_HD, seconds: 8, referenceImageId: 'r' }
    await expect(open().submit(wish)).rejects.toMatchObject({
      message: '该档时长仅支持 5 秒或 10 秒，请调整时长',
    })
  })
})

test('a reference picture is a JPEG or PNG of at most 4 MB', async () => {
  const { api } = open()
  // Builds a data URL whose base64 part decodes to exactly this many bytes. The limit of 4,194,304
  // leaves 1 over when divided by 3 and gets two padding signs; one byte more gets one. Both texts
  // are 5,592,408 characters long, so only a check that takes the padding into account tells them
  // apart.
  const pictureOf = (bytes: number) => {
    const padding = (3 - (bytes % 3)) % 3
    return `data:image/jpeg;base64,${'A'.repeat(((bytes + padding) / 3) * 4 - padding)}${'='.repeat(padding)}`
  }
  const limit = 4 * 1024 * 1024
  await expect(api.videos.uploadReferenceImage(pictureOf(limit))).resolves.toHaveProperty('id')
  await expect(api.videos.uploadReferenceImage(pictureOf(limit + 1))).rejects.toMatchObject({
    code: 'IMAGE_TOO_LARGE',
  })
  await expect(api.videos.uploadReferenceImage('data:image/webp;base64,UklGRg==')).rejects.toMatchObject({
    code: 'INVALID_IMAGE',
  })
})

test('samples show only what was published', async () => {
  const { api } = open()
  const [sample, ...others] = await api.videos.samples()
  expect(others).toEqual([])
  expect(sample).toMatchObject({ id: 'vsm-demo-01', posterUrl: null })
  expect(sample).not.toHaveProperty('status')
  expect(await api.videos.sampleContent('vsm-demo-01', 'video')).toMatchObject({ type: 'video/mp4' })
  // One sample has no poster and the other is not in the published list, yet both get the same
  // message.
  for (const [id, medium] of [
    ['vsm-demo-01', 'poster'],
    ['vsm-demo-02', 'video'],
  ] as const) {
    await expect(api.videos.sampleContent(id, medium)).rejects.toMatchObject({ message: '样品不存在' })
  }
})

describe('a series', () => {
  // The line break matters: the title ends at it, while the shot prompts show it as a space.
  const STORY = '深夜末班车上，一个女孩捡到了\n写着自己名字的旧车票，票面日期是明天。'

  // Opens a series of three shots of which the first two are finished. They are made one after the
  // other, and the third stays free for tests that need a shot not yet made.
  async function openSeries() {
    const opened = open()
    const input = { story: STORY, shots: 3, model: 'deepseek-v3.2' }
    const board = await opened.api.videos.storyboard(input, 'story')
    const shoot = async (shotIndex: number) => {
      const { id } = await opened.submit({ seriesId: board.seriesId, shotIndex })
      await opened.finish(id)
      return id
    }
    const shots = [await shoot(0), await shoot(1)] as const
    const compose = (body: ComposeInput, key = 'film') => opened.api.videos.compose(board.seriesId, body, key)
    return { ...opened, board, shots, compose }
  }

  test('begins with a storyboard', async () => {
    const { api, state, board } = await openSeries()
    expect(board).toMatchObject({ title: '深夜末班车上，一个女孩捡到了', costMicrounits: 6000 })
    expect(board.shots).toHaveLength(3)
    // The excerpt is the first 20 characters of the story, with the space in place of the line
    // break counted.
    expect(board.shots[1]?.prompt).toMatch(/。深夜末班车上，一个女孩捡到了 写着自己名——第 2 镜$/)
    expect(board.shots.map(({ line }) => line)).toEqual(['故事，从这里开始。', '', ''])
    expect(await api.videos.series()).toMatchObject([{ id: board.seriesId, story: STORY }])
    expect(state.ledger.find(({ referenceType }) => referenceType === 'storyboard')).toMatchObject({
      amountMicrounits: -6000,
      description: '分镜扩写 3 镜',
    })
  })

  // Here too the rows with two faults fix the order: story, number of shots, blocked words, then
  // model.
  test.each([
    ['INVALID_STORY', { story: ' ', shots: 9 }],
    ['INVALID_SHOTS', { story: '违规', shots: 7 }],
    ['PROMPT_BLOCKED', { story: '违规', model: 'none' }],
    ['MODEL_NOT_CHAT', { model: 'nano-banana' }],
  ])('is refused with %s', async (code, input) => {
    const { api } = open()
    const storyboard = api.videos.storyboard({ story: STORY, shots: 3, model: 'glm-5.2', ...input }, 'k')
    await expect(storyboard).rejects.toMatchObject({ code })
  })

  test('becomes a dubbed film at the second poll', async () => {
    const { api, state, board, shots, compose, money } = await openSeries()
    const [available = 0, reserved = 0] = money()
    // Lines belong to task ids, not to places. Trimmed, the first has 4 characters and the blank
    // one none, so 4 are charged at 3,000 each, which makes the 12,000 below.
    const lines = { [shots[1]]: ' 明天见。 ', [shots[0]]: ' ' }
    const { task } = await compose({ shotTaskIds: [...shots], dub: { model: VOICE, lines } })
    expect(task).toMatchObject({ status: 'processing', dubbed: true, dubCharCount: 4 })
    expect(money()).toEqual([available - 12_000, reserved + 12_000])

    expect((await api.videos.composeTask(task.id)).task.status).toBe('processing')
    const done = await api.videos.composeTask(task.id)
    expect(done.task).toMatchObject({
      status: 'succeeded',
      dubCostMicrounits: 12_000,
      video: { prompt: `${board.title}（2 镜合成）`, modelId: FAST },
    })
    expect(money()).toEqual([available - 12_000, reserved])
    expect(state.ledger[0]).toMatchObject({ amountMicrounits: 0, description: '合成配音 4 字' })
    expect(await api.videos.composeTask(task.id)).toEqual(done)
  })

  test('never costs more than there is', async () => {
    const { api, state, board, shots, compose, submit } = await openSeries()
    // One less than the 6,000 that the two characters dubbed below cost at 3,000 each.
    state.wallet.availableMicrounits = 5999
    const short = { code: 'INSUFFICIENT_BALANCE', status: 402 }
    await expect(submit({ seriesId: board.seriesId, shotIndex: 2 })).rejects.toMatchObject(short)
    const storyboard = api.videos.storyboard({ story: STORY, shots: 3, model: 'glm-5.2' }, 'k')
    await expect(storyboard).rejects.toMatchObject(short)
    const film = { shotTaskIds: [...shots], dub: { model: VOICE, lines: { [shots[0]]: '你好' } } }
    await expect(compose(film)).rejects.toMatchObject({ ...short, message: '余额不足以支付本次配音' })
    expect(state.wallet.availableMicrounits).toBe(5999)
  })

  test('refuses films that cannot be made', async () => {
    const { shots, compose, submit, board } = await openSeries()
    const [first, second] = shots
    // This task is unfinished as well as foreign, so its message shows that membership is checked
    // before completion.
    const stranger = await submit()
    // Never polled, so it is still processing when the films are tried.
    const running = await submit({ seriesId: board.seriesId })
    const dubbed = (lines: Record<string, string>, model = VOICE) => ({
      shotTaskIds: [...shots],
      dub: { model, lines },
    })
    const cases: [message: string, body: ComposeInput][] = [
      ['请选择 2-12 个不重复的镜头', { shotTaskIds: [first, first] }],
      ['第 2 镜不存在', { shotTaskIds: [first, 'none'] }],
      ['第 2 镜不属于本剧集', { shotTaskIds: [first, stranger.id] }],
      ['第 1 镜还没生成完成，请等它完成后再合成', { shotTaskIds: [running.id, first] }],
      ['该模型不支持配音，请选择配音模型', dubbed({}, FAST)],
      ['台词里有不在镜头清单中的条目', dubbed({ [running.id]: '' })],
      ['第 2 镜台词超过 200 字', dubbed({ [second]: '😀'.repeat(201) })],
      ['开了配音但没有任何一条台词，请填写台词或关掉配音', dubbed({ [first]: ' ' })],
    ]
    // All these attempts share the key `film` with different bodies. A refused one therefore must
    // not bind the key, or the next would fail for its key and not with its own message.
    for (const [message, body] of cases) await expect(compose(body)).rejects.toMatchObject({ message })
    // 200 emoji take 400 UTF-16 units, so the limit has to count whole characters and not
    // `length`.
    await expect(compose(dubbed({ [second]: '😀'.repeat(200) }))).resolves.toBeDefined()
  })
})
