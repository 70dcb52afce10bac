// @vitest-environment jsdom
import { describe, expect, it, vi } from 'vitest'
import type { Model, StoryboardResult, VideoTask, Wallet } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { laterAnswer } from '../../testing/laterAnswer'
import { openTestPart, sessionOf } from '../../testing/openTestPart'
import { videoTask } from '../../testing/records/works'
import { latestShotTasks } from '../videos/tasks/seriesShots'
import type { SeriesComposeDialogProps, VideoFactoryProps } from './factoryProps'
import { SeriesComposeDialog } from './SeriesComposeDialog'
import { VideoFactory } from './VideoFactory'

const WALLET = { availableMicrounits: 100_000_000 } as Wallet

const model = (id: string, ...capabilities: Model['capabilities']) =>
  ({ id, displayName: id, status: 'available', capabilities, videoPricePerSecondMicrounits: 1 }) as Model

const BOARD: StoryboardResult = {
  seriesId: 's',
  title: '末班车',
  characterCard: '老周',
  shots: ['雨夜', '终点站', '掉头'].map(prompt => ({ prompt, line: '' })),
  costMicrounits: 1,
  wallet: WALLET,
}

const session = sessionOf('user')
const PROPS: VideoFactoryProps = {
  chatModels: [model('writer', 'text')],
  videoModels: [model('camera', 'video')],
  defaultVideoModelId: null,
  wallet: WALLET,
  userId: session.getUser()?.id ?? null,
  onWallet: vi.fn(),
  onSeriesCreated: vi.fn(),
  onShotAccepted: vi.fn(),
  onBatchDone: vi.fn(),
}

describe('the factory', () => {
  async function openWriting() {
    const board = laterAnswer<StoryboardResult>()
    const storyboard = vi.fn(() => board.promise)
    const page = await openTestPart(<VideoFactory {...PROPS} />, { videos: { storyboard } }, { session })
    await page.type('你的故事', '末班公交上')
    await page.click('生成分镜')
    await page.show(null)
    return { ...page, board, storyboard }
  }

  it('has the storyboard that came while it was closed', async () => {
    const page = await openWriting()
    await page.perform(() => page.board.resolve(BOARD))
    await page.show(<VideoFactory {...PROPS} />)
    expect(page.text()).toContain('《末班车》的分镜')
    expect(page.find('你的故事')).toHaveProperty('value', '末班公交上')
  })

  it('still waits for it when it is opened again, and orders no second one', async () => {
    const page = await openWriting()
    await page.show(<VideoFactory {...PROPS} />)
    expect(page.text()).toContain('已等待')
    await page.click('生成分镜')
    expect(page.storyboard).toHaveBeenCalledOnce()
    await page.perform(() => page.board.resolve(BOARD))
    expect(page.text()).toContain('《末班车》的分镜')
  })

  it('keeps nothing for a user who has signed out meanwhile', async () => {
    const page = await openWriting()
    const user = vi.spyOn(session, 'getUser').mockReturnValue(null)
    sessionStorage.clear()
    await page.perform(() => page.board.resolve(BOARD))
    user.mockRestore()
    expect(sessionStorage).toHaveLength(0)
    await page.show(<VideoFactory {...PROPS} />)
    expect(page.find('你的故事')).toHaveProperty('value', '')
  })

  it.each([
    ['tells the studio of a shot that is accepted after the user turned to single shots', true, 1],
    ['tells nobody once the studio is closed', false, 0],
  ])('%s', async (_, isStudioOpen, calls) => {
    const shot = laterAnswer<{ task: VideoTask; wallet: Wallet }>()
    const generate = vi.fn(() => shot.promise)
    const onShotAccepted = vi.fn()
    const page = await openTestPart(
      <section>
        <VideoFactory {...PROPS} onShotAccepted={onShotAccepted} />
      </section>,
      { videos: { storyboard: async () => BOARD, generate } },
      { session },
    )
    await page.click('示例 1')
    await page.click('生成分镜')
    await page.click('连拍 3 镜')
    await page.show(isStudioOpen && <section />)
    await page.perform(() => shot.resolve({ task: videoTask(), wallet: WALLET }))
    expect(onShotAccepted).toHaveBeenCalledTimes(calls)
    expect(generate).toHaveBeenCalledOnce()
  })

  it('takes the digits of a length as they are typed', async () => {
    const page = await openTestPart(<VideoFactory {...PROPS} />, {
      videos: { storyboard: async () => BOARD },
    })
    await page.click('示例 1')
    await page.click('生成分镜')
    await page.type('每镜秒数', '1')
    await page.type('每镜秒数', '12')
    expect(page.find('每镜秒数')).toHaveProperty('value', '12')
    for (const [typed, settled] of [
      ['99', '15'],
      ['', '4'],
    ] as const) {
      await page.type('每镜秒数', typed)
      await page.perform(() => page.find('每镜秒数').blur())
      expect(page.find('每镜秒数')).toHaveProperty('value', settled)
    }
  })
})

describe('the film of a series', () => {
  const shots = latestShotTasks(
    [0, 3].map(shotIndex =>
      videoTask({ id: `t${shotIndex}`, status: 'succeeded', seriesId: 's', shotIndex }),
    ),
  )
  const props: SeriesComposeDialogProps = {
    open: true,
    series: { id: 's', title: '末班车', story: '', characterCard: '', createdAt: '' },
    shotTasks: shots,
    suggestedLines: { t3: ' 到头了。 ' },
    ttsModels: [model('voice', 'tts')],
    onClose: vi.fn(),
    onWallet: vi.fn(),
    onSubmitted: vi.fn(),
  }
  const submit = '.qc-sheet-foot button'

  it('is dubbed where there are lines, and paid for once however often it is sent', async () => {
    const compose = vi.fn(async (..._: unknown[]): Promise<never> => {
      throw createApiError({ code: 'NETWORK_ERROR', message: '断线' })
    })
    const page = await openTestPart(<SeriesComposeDialog {...props} />, { videos: { compose } })
    await page.click(submit)
    await page.click('配音（配音的镜头原声会被替换）')
    await page.click(submit)
    await page.click(submit)
    await page.type('第 1 镜台词（留空则保留该镜原声）', '雨夜')
    await page.type('第 2 镜台词（留空则保留该镜原声）', '')
    await page.click(submit)
    const keys = compose.mock.calls.map(([, , key]) => key)
    expect(keys[1]).toBe(keys[2])
    expect(new Set(keys).size).toBe(3)
    expect(compose.mock.calls.map(([, body]) => body)).toEqual([
      { shotTaskIds: ['t0', 't3'] },
      ...Array(2).fill({ shotTaskIds: ['t0', 't3'], dub: { model: 'voice', lines: { t3: '到头了。' } } }),
      { shotTaskIds: ['t0', 't3'], dub: { model: 'voice', lines: { t0: '雨夜' } } },
    ])
    expect(page.has('.qc-sheet [role=alert]')).toBe(true)

    // Whoever closes the sheet and comes back finds the order as it was sent, under its key.
    await page.show(<SeriesComposeDialog {...props} open={false} />)
    await page.show(<SeriesComposeDialog {...props} />)
    await page.click(submit)
    expect(compose.mock.calls[4]).toEqual(compose.mock.calls[3])
  })

  it('cannot be dubbed without a word, and forgets typed lines when it is closed', async () => {
    const page = await openTestPart(<SeriesComposeDialog {...props} />)
    await page.click('配音（配音的镜头原声会被替换）')
    await page.type('第 2 镜台词（留空则保留该镜原声）', ' ')
    expect(page.find(submit)).toHaveProperty('disabled', true)
    await page.show(<SeriesComposeDialog {...props} open={false} />)
    await page.show(<SeriesComposeDialog {...props} />)
    await page.click('配音（配音的镜头原声会被替换）')
    expect(page.find('第 2 镜台词（留空则保留该镜原声）')).toHaveProperty('value', ' 到头了。 ')

    // A shot that is finished meanwhile brings its line along.
    const later = latestShotTasks([...shots, videoTask({ id: 't4', status: 'succeeded', shotIndex: 4 })])
    const lines = { ...props.suggestedLines, t4: '掉头。' }
    await page.show(<SeriesComposeDialog {...props} shotTasks={later} suggestedLines={lines} />)
    expect(page.text()).toContain('台词共 7 字')
    // The line of a shot that is no longer in the film is neither said nor paid for.
    await page.show(<SeriesComposeDialog {...props} shotTasks={later.filter(({ id }) => id !== 't3')} />)
    expect(page.find(submit)).toHaveProperty('disabled', true)
  })
})
