import { expect, test } from 'vitest'
import type { SuggestionInput, VideoSampleInput } from '../../core/api/types'
import { createStillClock } from '../engine/clock'
import { createMockQichuanApi } from '../index'
import { createDemoState } from '../state/create'

function open() {
  const clock = createStillClock()
  const state = createDemoState(clock.now())
  return { clock, state, api: createMockQichuanApi({ clock, state }) }
}

type Admin = ReturnType<typeof open>['api']['admin']

const PICTURE = 'data:image/png;base64,AAAA'
const CLIP = 'data:video/mp4;base64,AAAAAAA='

test('an announcement reaches the users until it is retracted', async () => {
  const { api } = open()
  const input = { title: ' ', content: ' 今晚维护 ', image: PICTURE }
  const created = await api.admin.createAnnouncement(input, 'k')
  expect(created).toMatchObject({ title: null, content: '今晚维护', status: 'published', ackCount: 0 })
  expect((await api.announcements.list())[0]?.id).toBe(created.id)
  expect(await api.admin.retractAnnouncement(created.id)).toMatchObject({ status: 'retracted' })
  expect(await api.announcements.list()).not.toContainEqual(expect.objectContaining({ id: created.id }))
  // Operators still see it, with its picture.
  expect((await api.admin.announcements())[0]?.id).toBe(created.id)
  expect(await api.admin.announcementImageContent(created.id)).toMatchObject({ type: 'image/png', size: 3 })
})

test('a notice of 500 characters is accepted', async () => {
  const { api } = open()
  const { id } = await api.admin.createNotice({ content: ` ${'字'.repeat(500)} ` }, 'k')
  expect((await api.notices.list()).items[0]).toMatchObject({ id, imageUrl: null })
  await api.admin.retractNotice(id)
  expect((await api.admin.notices())[0]).toMatchObject({ id, status: 'retracted' })
  await expect(api.admin.noticeImageContent(id)).rejects.toMatchObject({ message: '通知不存在' })
})

const suggest = (change: Partial<SuggestionInput>) => (admin: Admin) =>
  admin.createSuggestion({ text: '写一首诗', category: 'write', ...change }, 'k')

const SAMPLE: VideoSampleInput = {
  title: '雪夜',
  prompt: '雪落在屋檐上',
  modelDisplayName: '标准 720p',
  durationSeconds: 60,
}
const addSample = (change: Partial<VideoSampleInput>) => (admin: Admin) =>
  admin.createVideoSample({ ...SAMPLE, ...change }, 'k')

test.each<[what: string, run: (admin: Admin) => Promise<unknown>, code: string]>([
  [
    'a blank announcement',
    a => a.createAnnouncement({ content: ' ', image: 'x' }, 'k'),
    'EMPTY_ANNOUNCEMENT',
  ],
  [
    'an announcement with a drawing that may hold scripts',
    a => a.createAnnouncement({ content: 'x', image: 'data:image/svg+xml;base64,AAAA' }, 'k'),
    'INVALID_ANNOUNCEMENT_IMAGE',
  ],
  [
    'a notice of 501 characters',
    a => a.createNotice({ content: '字'.repeat(501), image: 'x' }, 'k'),
    'NOTICE_TOO_LONG',
  ],
  [
    'a notice with a text for a picture',
    a => a.createNotice({ content: 'x', image: 'x' }, 'k'),
    'INVALID_NOTICE_IMAGE',
  ],
  ['a suggestion of 21 characters', suggest({ text: '字'.repeat(21) }), 'INVALID_SUGGESTION'],
  ['a video suggestion without a prompt', suggest({ category: 'video', prompt: ' ' }), 'INVALID_SUGGESTION'],
  [
    'a suggestion that ends when it starts',
    suggest({ startsAt: '2026-09-16T00:00:00Z', endsAt: '2026-09-16T00:00:00Z' }),
    'INVALID_SUGGESTION',
  ],
  ['a sample without a title', addSample({ title: ' ', prompt: '' }), 'EMPTY_SAMPLE_TITLE'],
  ['a sample with a long prompt', addSample({ prompt: '字'.repeat(4001) }), 'EMPTY_SAMPLE_PROMPT'],
  ['a sample of 61 seconds', addSample({ durationSeconds: 61 }), 'INVALID_SAMPLE_DURATION'],
  ['a sample of 2.5 seconds', addSample({ durationSeconds: 2.5 }), 'INVALID_SAMPLE_DURATION'],
  [
    'a picture as reference clip',
    a => a.uploadVideoSampleMedia('vsm-demo-01', 'ref', PICTURE),
    'INVALID_SAMPLE_MEDIA',
  ],
  ['a clip as cover', a => a.uploadVideoSampleMedia('vsm-demo-01', 'poster', CLIP), 'INVALID_SAMPLE_MEDIA'],
  ['the end of no suggestion', a => a.retireSuggestion('none'), 'NOT_FOUND'],
])('%s is refused', async (_what, run, code) => {
  const { api, state } = open()
  const before = structuredClone(state)
  await expect(run(api.admin)).rejects.toMatchObject({ code })
  expect(state).toEqual(before)
})

test('the automatic generation brings each suggestion once', async () => {
  const { api, clock } = open()
  const { admin } = api
  expect(await admin.runSuggestionAutogen('a')).toEqual({
    status: 'ran',
    inserted: 3,
    filtered: 0,
    retired: 0,
  })
  const created = (await admin.suggestions()).filter(({ source }) => source === 'auto')
  expect(created.map(({ text }) => text)).toEqual([
    '夏日消暑小妙招',
    '写一段夏夜晚风的文案',
    '画一片盛夏的荷塘',
  ])
  expect(created[0]).toMatchObject({ category: 'chat', endsAt: '2026-09-22T02:00:00.000Z' })

  await admin.retireSuggestion(created[0]?.id ?? '')
  clock.advance(60_000)
  expect(await admin.runSuggestionAutogen('b')).toMatchObject({ inserted: 0, filtered: 3 })
  expect(await admin.suggestionAutogenStatus()).toEqual({
    enabled: true,
    lastSuccessDay: '2026-09-15',
    lastAttemptAt: '2026-09-15T02:01:00.000Z',
    autoActiveCount: 2,
  })
})

test('a sample can be published once it has its video', async () => {
  const { admin } = open().api
  const { id, status } = await admin.createVideoSample(SAMPLE, 'k')
  expect(status).toBe('hidden')
  await admin.uploadVideoSampleMedia(id, 'poster', PICTURE)
  await expect(admin.updateVideoSample(id, { status: 'published' })).rejects.toMatchObject({
    code: 'SAMPLE_MISSING_VIDEO',
  })
  expect(await admin.uploadVideoSampleMedia(id, 'video', CLIP)).toMatchObject({
    videoMime: 'video/mp4',
    videoBytes: 6,
    posterMime: 'image/png',
  })
  const change = { status: 'published', title: ' 雪夜归人 ', sortOrder: 3 } as const
  expect(await admin.updateVideoSample(id, change)).toMatchObject({
    status: 'published',
    title: '雪夜归人',
    prompt: SAMPLE.prompt,
  })
  expect((await admin.videoSamples()).map(sample => sample.id)).toEqual(['vsm-demo-01', 'vsm-demo-02', id])
  expect((await admin.videoSampleContent(id, 'video')).type).toBe('video/mp4')
  await admin.deleteVideoSample(id)
  await expect(admin.videoSampleContent(id, 'video')).rejects.toMatchObject({ message: '样品不存在' })
})
