// @vitest-environment jsdom

import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import type { VideoTask } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { beginBusy, endBusy } from '../../core/flags/busy'
import { listLocalImages, saveLocalImages } from '../../core/storage/imageLibrary'
import { generationTasksKey } from '../../core/storage/keys'
import {
  addGenerationNoticeListener,
  type GenerationNotice,
  listGenerationTasks,
  notifyGenerationTask,
  registerGenerationTask,
  resetGenerationTaskState,
  setGenerationWatcher,
} from '../../shell/kit/inbox'
import { openTestPart } from '../../testing/openTestPart'
import { galleryImage, videoTask } from '../../testing/records/works'
import { GenerationDoneBanner } from './GenerationDoneBanner'
import { GENERATION_WATCH_HIDDEN_MS, GENERATION_WATCH_VISIBLE_MS, watchGenerations } from './generationWatch'

vi.mock('../../core/storage/imageLibrary', { spy: true })

const heard: GenerationNotice[] = []
const stops: (() => void)[] = []

const see = (isVisible: boolean) => {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(isVisible ? 'visible' : 'hidden')
  document.dispatchEvent(new Event('visibilitychange'))
}

/** Watches over a backend with these videos and pictures. Answers what the watcher has asked about. */
function watch({ videos = {}, images = [] }: { videos?: Record<string, unknown>; images?: object[] }) {
  const asked: string[] = []
  const tasks = Object.values(videos).filter(video => video instanceof Object && 'status' in video)
  const api = {
    videos: {
      tasks: async () => ({ items: tasks, nextCursor: null }),
      task: async (id: string) => {
        asked.push(id)
        const task = videos[id]
        if (task instanceof Object && 'status' in task) return { task }
        throw task
      },
    },
    images: {
      list: async () => {
        asked.push('images')
        return { items: images, nextCursor: null }
      },
      content: async () => new Blob(['picture']),
    },
  } as unknown as QichuanApi
  let isSignedIn = true
  stops.push(watchGenerations(api, 'u1', () => isSignedIn))
  return {
    asked,
    signOut: () => {
      isSignedIn = false
    },
  }
}

const registered = () => listGenerationTasks('u1').map(({ id }) => id)

beforeEach(() => {
  vi.useFakeTimers()
  see(true)
  resetGenerationTaskState()
  heard.length = 0
  stops.push(addGenerationNoticeListener('u1', notice => heard.push(notice)))
})
afterEach(() => {
  for (const stop of stops.splice(0)) stop()
  localStorage.clear()
  vi.useRealTimers()
  vi.restoreAllMocks()
})

it('tells of each video once, and asks again where no answer came', async () => {
  const task = (vary: Partial<VideoTask>) => videoTask({ status: 'processing', errorMessage: null, ...vary })
  const videos: Record<string, unknown> = {
    running: task({ id: 'running' }),
    done: task({ id: 'done', status: 'succeeded', prompt: '河'.repeat(50) }),
    nameless: task({ id: 'nameless', status: 'succeeded', prompt: '' }),
    failed: task({ id: 'failed', status: 'failed' }),
    refused: task({ id: 'refused', status: 'failed', errorMessage: '画面不合规' }),
    gone: createApiError({ code: 'VIDEO_TASK_NOT_FOUND', message: '' }),
    offline: createApiError({ code: 'NETWORK_ERROR', message: '' }),
  }
  for (const id of Object.keys(videos)) if (id !== 'running') registerGenerationTask('u1', 'video', id)
  watch({ videos })
  await vi.advanceTimersByTimeAsync(GENERATION_WATCH_VISIBLE_MS)

  expect(heard.map(({ title, body }) => `${title}：${body}`)).toEqual([
    `视频生成完成：${'河'.repeat(40)}`,
    '视频生成完成：成片已就绪',
    '视频生成失败：本次未扣费，可修改描述后重试',
    '视频生成失败：画面不合规',
  ])
  // One was started on another device.
  expect(registered()).toEqual(['offline', 'running'])
  videos.offline = task({ id: 'offline', status: 'succeeded', prompt: '后来' })
  await vi.advanceTimersByTimeAsync(2 * GENERATION_WATCH_VISIBLE_MS)
  expect(heard.slice(4)).toMatchObject([{ body: '后来', route: '/videos' }])
})

it('leaves a studio in sight its own videos, and looks after them once it is hidden', async () => {
  registerGenerationTask('u1', 'video', 'v')
  setGenerationWatcher('u1', 'video', true)
  const { asked } = watch({ videos: { v: videoTask({ id: 'v', status: 'processing' }) } })
  await vi.advanceTimersByTimeAsync(GENERATION_WATCH_VISIBLE_MS)
  expect(asked).toEqual([])
  see(false)
  await vi.advanceTimersByTimeAsync(GENERATION_WATCH_HIDDEN_MS - 1)
  expect(asked).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(asked).toEqual(['v'])
})

it('says nothing of what another tab has told, nor to the next user', async () => {
  const videos = { v: videoTask({ id: 'v', status: 'succeeded' }) }
  registerGenerationTask('u1', 'video', 'v')
  const { asked, signOut } = watch({ videos })
  localStorage.removeItem(generationTasksKey('u1'))
  await vi.advanceTimersByTimeAsync(GENERATION_WATCH_VISIBLE_MS)
  expect(asked).toEqual([])

  registerGenerationTask('u1', 'video', 'v')
  vi.advanceTimersByTime(GENERATION_WATCH_VISIBLE_MS)
  expect(asked).toEqual(['v'])
  signOut()
  await vi.advanceTimersByTimeAsync(0)
  expect(heard).toEqual([])
})

it('tells of pictures when they are in the works library, not before', async () => {
  const isSaved = vi.mocked(saveLocalImages).mockResolvedValue(false)
  vi.mocked(listLocalImages).mockResolvedValue([])
  registerGenerationTask('u1', 'image', 'i', Date.now())
  const createdAt = new Date(Date.now() + 1000).toISOString()
  watch({ images: [galleryImage({ prompt: '一只猫', createdAt })] })
  const look = async () => {
    await vi.advanceTimersByTimeAsync(GENERATION_WATCH_VISIBLE_MS)
    await vi.advanceTimersByTimeAsync(100)
  }
  await look()
  expect([heard, registered()]).toEqual([[], ['i']])
  isSaved.mockResolvedValue(true)
  await look()
  await look()
  expect(heard).toMatchObject([{ title: '图片生成完成', body: '一只猫', route: '/images' }])
})

it('shows the latest notice for four and a half seconds in sight', async () => {
  const page = await openTestPart(<GenerationDoneBanner />)
  const userId = page.session.getUser()?.id ?? ''
  const tell = (body: string) =>
    page.perform(() => notifyGenerationTask({ userId, kind: 'video', title: '完成', body, route: '/videos' }))
  const pass = (ms: number) => page.perform(() => vi.advanceTimersByTime(ms))
  const shown = () => page.element.querySelector('[role=status]')?.textContent ?? ''

  await tell('第一段')
  await pass(4000)
  await tell('第二段')
  await pass(4000)
  expect(shown()).toContain('第二段')
  await page.perform(() => see(false))
  await pass(60_000)
  await page.perform(() => see(true))
  await pass(4499)
  expect(page.has('.is-leaving')).toBe(false)
  await pass(1)
  expect(page.has('.is-leaving')).toBe(true)
  await pass(240)
  expect(shown()).toBe('')

  await tell('第三段')
  expect(page.find('a').getAttribute('href')).toBe('#/videos?focus=works')
  await page.click('关闭')
  await pass(240)
  expect(shown()).toBe('')
})

it('keeps a notice until what lies over the page is gone', async () => {
  const page = await openTestPart(<GenerationDoneBanner />)
  const userId = page.session.getUser()?.id ?? ''
  const isShown = () => page.has('.qc-gendone')
  await page.perform(() => beginBusy())
  await page.perform(() =>
    notifyGenerationTask({ userId, kind: 'image', title: '完成', body: '一只猫', route: '/images' }),
  )
  await page.perform(() => vi.advanceTimersByTime(60_000))
  expect(isShown()).toBe(false)
  await page.perform(() => endBusy())
  expect(isShown()).toBe(true)
})
