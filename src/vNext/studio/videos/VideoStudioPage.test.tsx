// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type {
  Page,
  PageQuery,
  VideoGenerationInput,
  VideoSeries,
  VideoTask,
  VideoTaskResult,
} from '../../core/api/types'
import { createApiError } from '../../core/errors'
import type { SessionStore } from '../../core/session/types'
import { accountDataKey } from '../../core/storage/keys'
import { useDoubt } from '../../shell/kit/data/doubt'
import { listGenerationTasks, registerGenerationTask, resetGenerationTaskState } from '../../shell/kit/inbox'
import { laterAnswer } from '../../testing/laterAnswer'
import { openTestPage } from '../../testing/openTestPage'
import { sessionOf } from '../../testing/openTestPart'
import { composeTask, videoItem, videoSeries, videoTask } from '../../testing/records/works'
import { notePlannedShots } from './tasks/plannedShots'
import { VideoStudioPage } from './VideoStudioPage'
import { isVideoModel } from './videoModels'

const page = <T,>(...items: T[]) => ({ items, nextCursor: null })
const userIdOf = (session: SessionStore) => session.getUser()?.id ?? ''
const open = (videos = {}, rest = {}, session = sessionOf('user')) =>
  openTestPage(<VideoStudioPage />, { replace: { videos, ...rest }, session })
const readAgain = vi.fn()
function OtherPage() {
  useDoubt(readAgain)
  return null
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  resetGenerationTaskState()
})
afterEach(() => vi.useRealTimers())

describe('the video studio', () => {
  it('orders a video, follows it to its end and puts it among the works', async () => {
    const studio = await open()
    await studio.until('黄昏，水绕石行')
    await studio.type('画面描述', '河水绕过石头')
    await studio.click('生成')
    await studio.until('任务已排队')
    const userId = userIdOf(studio.session)
    expect(listGenerationTasks(userId)).toHaveLength(1)

    for (let poll = 0; poll < 3; poll += 1) {
      await studio.perform(() => vi.advanceTimersByTime(12_000))
    }
    await studio.until('暂无生成任务')
    expect(studio.toasts()).toContain('视频已生成 · 扣费 ¥3.00')
    expect(listGenerationTasks(userId)).toEqual([])
    expect(studio.find('.qc-vid-works').textContent).toContain('河水绕过石头')

    // Until it was looked at, also for who has been elsewhere.
    await studio.show(null)
    await studio.show(<VideoStudioPage />)
    await studio.until(() => studio.has('有新成片'))
    await studio.click('成片')
    expect(studio.has('有新成片')).toBe(false)
    await studio.click('创作')
    expect(studio.has('有新成片')).toBe(false)
  })

  it('follows each notice to its tab, also from within the studio', async () => {
    const studio = await open()
    const follow = () =>
      studio.perform(() => {
        location.hash = '#/videos?focus=tasks'
        window.dispatchEvent(new HashChangeEvent('hashchange'))
      })
    const shown = () => studio.find('.qc-vidstudio').dataset.tab
    for (const _ of ['first', 'second']) {
      await studio.click('创作')
      expect(shown()).toBe('create')
      await follow()
      expect(shown()).toBe('tasks')
    }
  })

  it('lists a video that was accepted after its user had left and come back', async () => {
    const answer = laterAnswer<VideoTaskResult>()
    const accepted: VideoTask[] = []
    const studio = await open({ generate: () => answer.promise, tasks: async () => page(...accepted) })
    await studio.until('黄昏，水绕石行')
    await studio.type('画面描述', '河')
    await studio.click('生成')
    await studio.show(null)
    await studio.show(<VideoStudioPage />)
    await studio.until('暂无生成任务')
    const task = videoTask({ status: 'processing', prompt: '河水漫过台阶' })
    accepted.push(task)
    await studio.perform(() => answer.resolve({ task }))
    await studio.until('河水漫过台阶')
  })

  it('sends the same key until the backend has accepted, and then a new one', async () => {
    const keys: string[] = []
    const answers = [
      createApiError({ code: 'NETWORK_ERROR', message: '断网了', retryable: true }),
      createApiError({ code: 'INSUFFICIENT_BALANCE', message: '余额不够了' }),
    ]
    const studio = await open({
      generate: async (_: unknown, key: string) => {
        keys.push(key)
        const failure = answers.shift()
        if (failure) throw failure
        return { task: videoTask({ id: `t${keys.length}`, status: 'processing' }), wallet: {} }
      },
    })
    await studio.until('黄昏，水绕石行')
    await studio.type('画面描述', '河')
    // The model is switched off meanwhile.
    const listed = await studio.api.models.list()
    const [, ...others] = listed.items.filter(isVideoModel)
    studio.replace({ models: { list: async () => ({ ...listed, items: others }) } })
    await studio.click('生成')
    await studio.until(() => studio.has('重试'))
    await studio.click('重试')
    await studio.until('去钱包充值')
    await studio.click('生成')
    await studio.until(() => keys.length === 3)
    await studio.click('生成')
    expect(new Set(keys.slice(0, 3)).size).toBe(1)
    expect(keys[3]).not.toBe(keys[0])
  })

  it('orders another video where the one whose answer was lost has failed', async () => {
    const keys: string[] = []
    const studio = await open({
      generate: async (_: unknown, key: string) => {
        keys.push(key)
        if (keys.length === 1)
          throw createApiError({ code: 'NETWORK_ERROR', message: '断网了', retryable: true })
        return { task: videoTask({ id: key, status: 'processing' }), wallet: {} }
      },
      task: async (id: string) => ({
        task: videoTask({ id, status: id === keys[0] ? 'failed' : 'processing' }),
      }),
    })
    await studio.until('黄昏，水绕石行')
    await studio.type('画面描述', '河')
    await studio.click('生成')
    await studio.until(() => studio.has('重试'))
    await studio.click('重试')
    await studio.until(() => studio.toasts().length > 0)
    const [lost, repeated, another] = keys
    expect([repeated === lost, another === lost, keys.length]).toEqual([true, false, 3])
  })

  it('allows what the balance just pays for, and nothing above', async () => {
    const wallet = { get: async () => ({ availableMicrounits: 3_000_000 }) }
    const studio = await open({}, { wallet })
    await studio.until('黄昏，水绕石行')
    await studio.type('画面描述', '河')
    expect(studio.find('生成')).toHaveProperty('disabled', false)
    await studio.click('8 秒')
    expect(studio.find('生成')).toHaveProperty('disabled', true)
    expect(studio.text()).toContain('可用余额不足以生成本段视频')
  })

  it('takes back that the balance is short once money has come in another tab', async () => {
    let availableMicrounits = 3_000_000
    const poor = createApiError({ code: 'INSUFFICIENT_BALANCE', message: '余额不够了' })
    const wallet = { get: async () => ({ availableMicrounits }) }
    const studio = await open({ generate: () => Promise.reject(poor) }, { wallet })
    await studio.until('黄昏，水绕石行')
    await studio.type('画面描述', '河')
    await studio.click('生成')
    await studio.until('余额不够了')
    const key = accountDataKey(userIdOf(studio.session), 'balance.news')
    const hear = () => window.dispatchEvent(new StorageEvent('storage', { key, newValue: '1' }))
    await studio.perform(hear)
    expect(studio.text()).toContain('余额不够了')
    availableMicrounits = 9_000_000
    await studio.perform(hear)
    await studio.until(() => !studio.text().includes('余额不够了'))
    await studio.click('视频工厂')
    await studio.click('单镜头')
    expect(studio.text()).not.toContain('余额不够了')
  })

  it('shows a running video at once to who comes back', async () => {
    const running = videoTask({ id: 'r', status: 'processing', prompt: '长夜' })
    const studio = await open({ tasks: async () => page(running) })
    await studio.until('长夜')
    await studio.show(null)
    const never = () => new Promise<never>(() => {})
    studio.replace({ videos: { ...studio.api.videos, tasks: never }, models: { list: never } })
    await studio.show(<VideoStudioPage />)
    expect(studio.text()).toContain('长夜')
  })

  it('tells of what ended before anybody looked', async () => {
    const done = videoTask({ video: videoItem({ prompt: '已成之片' }) })
    const session = sessionOf('user')
    registerGenerationTask(userIdOf(session), 'video', done.id)
    const studio = await open({ tasks: async () => page(done) }, {}, session)
    await studio.until('已成之片')
    expect(studio.toasts()).toEqual(['视频已生成 · 扣费 ¥7.20'])
    expect(listGenerationTasks(userIdOf(session))).toEqual([])
  })

  it('shows who comes back what was ordered in another tab', async () => {
    const old = videoTask({ id: 'old', status: 'failed', prompt: '旧' })
    let listed = [old]
    let series: VideoSeries[] = []
    const studio = await open({ tasks: async () => page(...listed), series: async () => series })
    await studio.until('旧')
    series = [videoSeries({ title: '夜航' })]
    // The second was ordered before the one that this tab knows.
    listed = [
      videoTask({ id: 'new', status: 'processing', prompt: '长夜', seriesId: 'series-0' }),
      old,
      videoTask({ id: 'done', video: videoItem({ id: 'film', prompt: '已成之片' }) }),
    ]
    const userId = userIdOf(studio.session)
    registerGenerationTask(userId, 'video', 'done')
    await studio.perform(() => document.dispatchEvent(new Event('visibilitychange')))
    await studio.until('夜航')
    expect(studio.text()).toContain('长夜')
    expect(studio.text()).toContain('已成之片')
    expect(studio.toasts()).toEqual(['视频已生成 · 扣费 ¥7.20'])
    expect(listGenerationTasks(userId)).toEqual([])
  })

  it('asks once at a time, and leaves to others what is answered after it was closed', async () => {
    const answer = laterAnswer<VideoTaskResult>()
    const running = videoTask({ id: 'r', status: 'processing' })
    const ask = vi.fn(() => answer.promise)
    const studio = await open({ tasks: async () => page(running), task: ask })
    await studio.until('正在')
    await studio.perform(() => vi.advanceTimersByTime(24_000))
    expect(ask).toHaveBeenCalledTimes(1)
    registerGenerationTask(userIdOf(studio.session), 'video', 'r')
    await studio.show(null)
    answer.resolve({ task: { ...running, status: 'failed' } })
    await studio.perform(() => answer.promise)
    expect(listGenerationTasks(userIdOf(studio.session))).toHaveLength(1)
  })

  it('films one shot anew, also for who leaves before the answer, and then nothing of the series', async () => {
    const answer = laterAnswer<VideoTaskResult>()
    const shot = videoTask({ id: 'bad', status: 'failed', seriesId: 's', shotIndex: 1, prompt: '终点站' })
    const generate = vi.fn((_: VideoGenerationInput) => answer.promise)
    const studio = await open({ tasks: async () => page(shot), generate })
    await studio.until('补拍这一镜')
    await studio.click('补拍这一镜')
    await studio.click('生成')
    expect(generate.mock.lastCall?.[0]).toMatchObject({ seriesId: 's', shotIndex: 1 })
    await studio.show(<OtherPage />)
    await studio.perform(() => answer.resolve({ task: { ...shot, id: 'new', status: 'processing' } }))
    expect(readAgain).not.toHaveBeenCalled()
    await studio.show(<VideoStudioPage />)
    await studio.until('模型')
    expect(studio.text()).not.toContain('正在补拍原剧集')
  })

  it('forgets tasks that the backend does not know, and puts failed ones away for good', async () => {
    const tasks = [
      videoTask({ id: 'gone', status: 'processing', prompt: '无影' }),
      videoTask({ id: 'bad', status: 'failed', prompt: '坏片', errorMessage: '太忙' }),
    ]
    const unknown = createApiError({ code: 'VIDEO_TASK_NOT_FOUND', message: '' })
    const studio = await open({ tasks: async () => page(...tasks), task: () => Promise.reject(unknown) })
    await studio.until('无影')
    await studio.perform(() => vi.advanceTimersByTime(12_000))
    await studio.until(() => !studio.text().includes('无影'))
    await studio.click('删除')
    await studio.until('暂无生成任务')
    await studio.show(null)
    await studio.show(<VideoStudioPage />)
    await studio.until('无影')
    expect(studio.text()).not.toContain('坏片')
  })

  it('shows a series by its shots, and says once how its film went', async () => {
    const shots = ['succeeded', 'succeeded', 'failed'] as const
    const tasks = shots.map((status, shotIndex) =>
      videoTask({ id: `s${shotIndex}`, seriesId: 'series-0', shotIndex, status }),
    )
    const film = composeTask({ status: 'processing', errorMessage: null })
    const studio = await open({
      tasks: async () => page(...tasks),
      series: async () => [videoSeries({ title: '糖龙' })],
      composeTasks: async () => page(film),
      composeTask: async () => ({ task: { ...film, status: 'failed', errorMessage: '第二镜读不出来' } }),
    })
    await studio.until('正在合成完整短片…')
    expect(studio.text()).toContain('《糖龙》2/3 镜完成')
    await studio.perform(() => vi.advanceTimersByTime(5000))
    await studio.until('第二镜读不出来')
    await studio.perform(() => vi.advanceTimersByTime(5000))
    expect(studio.toasts()).toEqual(['第二镜读不出来'])
  })

  it.each([
    ['where it was sent', [0, 1, 2, 3], '3/4 镜完成', '第 2 镜未拍'],
    ['a shot having been taken out of it before', [0, 2, 3], '3/3 镜完成', '第 1 镜完成第 3 镜完成'],
    ['on another device', null, '3/3 镜完成', '第 1 镜完成第 3 镜完成'],
  ])('says which shots a series lacks, %s', async (_, planned, count, shots) => {
    const session = sessionOf('user')
    const plan = planned?.map(shotIndex => ({ shotIndex }))
    if (plan) notePlannedShots(userIdOf(session), 'series-0', plan)
    const tasks = [0, 2, 3].map(shotIndex =>
      videoTask({ id: `s${shotIndex}`, seriesId: 'series-0', shotIndex }),
    )
    const studio = await open(
      { tasks: async () => page(...tasks), series: async () => [videoSeries()] },
      {},
      session,
    )
    await studio.until('镜完成')
    expect(studio.find('.qc-vid-series small:not(:first-child)').textContent).toBe(count)
    expect(studio.find('.qc-vid-strip').textContent).toContain(shots)
    expect(studio.find('合成成片')).toHaveProperty('disabled', false)
  })

  it('does not join half a series: whoever looks gets all its shots', async () => {
    const rest = laterAnswer<Page<VideoTask>>()
    const shot = (shotIndex: number) => videoTask({ id: `s${shotIndex}`, seriesId: 'series-0', shotIndex })
    const tasks = vi.fn(({ cursor }: PageQuery) =>
      cursor ? rest.promise : Promise.resolve({ items: [shot(5), shot(4)], nextCursor: 'older' }),
    )
    const studio = await open({ tasks, series: async () => [videoSeries()] })
    await studio.until('镜头还没加载全')
    expect(tasks).toHaveBeenCalledTimes(1)
    await studio.click('任务')
    expect(studio.find('合成成片')).toHaveProperty('disabled', true)
    await studio.perform(() => rest.resolve(page(...[3, 2, 1, 0].map(shot))))
    await studio.until('6/6 镜完成')
    expect(studio.find('合成成片')).toHaveProperty('disabled', false)
  })

  it('syncs, plays and removes a finished video', async () => {
    const studio = await open()
    await studio.until('未同步')
    await studio.click('同步')
    await studio.until(() => !studio.has('同步'))
    await studio.click('播放视频')
    expect(studio.find('video').getAttribute('src')).toMatch(/^data:video/)
    await studio.click('从云端移除')
    await studio.press('Escape')
    expect(studio.has('确认移除')).toBe(false)
    await studio.click('从云端移除')
    await studio.click('确认移除')
    await studio.until('还没有成片')
  })
})
