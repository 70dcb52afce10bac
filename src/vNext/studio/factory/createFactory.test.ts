// @vitest-environment jsdom
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { Model, ModelCapability, VideoGenerationInput, Wallet } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { tabStorage } from '../../core/storage/safe'
import { laterAnswer } from '../../testing/laterAnswer'
import { videoTask } from '../../testing/records/works'
import { createFactory, type Factory, type FactoryHost } from './createFactory'
import type { FactoryModels } from './factoryState'
import { planSeries } from './seriesPlan'
import { factoryDraftKey, readStoryboardDraft } from './storyboardDraft'

const DRAFT = factoryDraftKey('u')

const model = (id: string, ...capabilities: ModelCapability[]) =>
  ({ id, status: 'available', capabilities, videoPricePerSecondMicrounits: 1_000_000 }) as Model

const MODELS: FactoryModels = {
  chatModels: [model('writer', 'text')],
  videoModels: [model('camera', 'video', 'video-image-ref'), model('plain', 'video')],
  defaultVideoModelId: 'camera',
}

const wallet = (yuan: number) => ({ availableMicrounits: yuan * 1_000_000 }) as Wallet

const failure = (status?: number, code = 'FAILED') => createApiError({ status, code, message: code })
const LOST = failure(undefined, 'NETWORK_ERROR')

type Answer = ReturnType<typeof failure> | Promise<void> | 'ok'

/** A factory whose shots are answered one after the other as `answers` says; what follows is accepted. */
function openFactory({ userId = 'u', successor }: { userId?: string; successor?: () => Factory } = {}) {
  const sent: { key: string; text: string }[] = []
  const said: string[] = []
  const answers: Answer[] = []
  const accepted: string[] = []
  const host = {
    wallet: wallet(1000),
    onWallet: vi.fn(),
    onSeriesCreated: vi.fn(),
    onShotAccepted: (task: { id: string }) => void accepted.push(task.id),
    onBatchDone: vi.fn(),
    say: (text: string) => void said.push(text),
    isSignedIn: () => true,
    isPageOpen: () => false,
    api: {
      storyboard: vi.fn(async () => storyboard),
      uploadReferenceImage: vi.fn(async () => ({ id: `ref-${sent.length}`, expiresAt: '' })),
      generate: vi.fn(async (body: VideoGenerationInput, key: string) => {
        sent.push({ key, text: JSON.stringify(body) })
        const answer = answers.shift() ?? 'ok'
        if (answer instanceof Promise) await answer
        else if (answer !== 'ok') throw answer
        return { task: videoTask({ id: `task-of-${body.shotIndex}` }), wallet: wallet(900) }
      }),
    },
  } satisfies FactoryHost
  const compress = vi.fn(async () => 'data:image/jpeg;base64,AA')
  const factory = createFactory({ userId, host: () => host, models: MODELS, successor, compress })
  return {
    ...factory,
    host,
    sent,
    said,
    answers,
    accepted,
    compress,
    read: factory.store.getState,
    states: () => factory.store.getState().shots.map(({ state }) => state),
    plan: () => planSeries(factory.store.getState(), host.wallet),
  }
}

const storyboard = {
  seriesId: 'series',
  title: '末班车',
  characterCard: '老周',
  shots: ['雨夜', '后视镜', '终点站', '掉头'].map(prompt => ({ prompt, line: `${prompt}。` })),
  costMicrounits: 1,
  wallet: wallet(999),
}

async function openSeries() {
  const factory = openFactory()
  factory.set({ story: ' 末班公交上 ' })
  await factory.generateStoryboard()
  return factory
}

beforeEach(() => {
  sessionStorage.clear()
  localStorage.clear()
})

describe('a run', () => {
  it('sends every shot once, in order, each with a key that stood in the draft before', async () => {
    const factory = await openSeries()
    const kept: (string | undefined)[] = []
    const { generate } = factory.host.api
    const answer = generate.getMockImplementation()
    generate.mockImplementation((body, key) => {
      kept.push(
        readStoryboardDraft(DRAFT)?.shots.find(({ request }) => request?.key === key)?.request?.payload,
      )
      return answer?.(body, key) ?? Promise.reject(LOST)
    })
    await factory.submitSeries()
    expect(factory.sent.map(({ text }) => text)).toEqual(kept)
    expect(factory.sent[1]?.text).toBe(
      '{"model":"camera","prompt":"后视镜","seconds":4,"generateAudio":true,"ratio":null,"referenceImageId":null,"seriesId":"series","shotIndex":1}',
    )
    expect(new Set(factory.sent.map(({ key }) => key)).size).toBe(4)
    expect(factory.accepted).toEqual(['task-of-0', 'task-of-1', 'task-of-2', 'task-of-3'])
    expect(factory.said).toEqual(['连拍已全部提交，可在任务页跟进'])
    expect(factory.host.onBatchDone).toHaveBeenCalledOnce()
    // A series that is done is not brought back by a reload.
    expect(tabStorage.get(DRAFT)).toBeNull()
  })

  const STOPPED = ['accepted', 'submitting', 'skipped', 'skipped']
  const WENT_ON = ['accepted', 'blocked', 'accepted', 'accepted']
  it.each([
    ['a lost answer', [LOST, LOST], STOPPED, 3],
    ['a server fault', [failure(502), failure(500)], STOPPED, 3],
    ['a request still under way', Array(2).fill(failure(409, 'IDEMPOTENCY_IN_PROGRESS')), STOPPED, 3],
    ['an answer lost once', [LOST, 'ok'], Array(4).fill('accepted'), 5],
    ['a refusal after a lost answer', [LOST, failure(400)], WENT_ON, 5],
    ['a blocked description', [failure(400, 'PROMPT_BLOCKED')], WENT_ON, 4],
    ['an account that may not do this', [failure(403)], WENT_ON, 4],
    ['a missing series', [failure(404)], WENT_ON, 4],
    ['bad values', [failure(422)], WENT_ON, 4],
    [
      'a short balance',
      [failure(402, 'INSUFFICIENT_BALANCE')],
      ['accepted', 'skipped', 'skipped', 'skipped'],
      2,
    ],
  ] as const)('meets %s at the second shot', async (_, answers, states, requests) => {
    const factory = await openSeries()
    factory.answers.push('ok', ...answers)
    await factory.submitSeries()
    expect(factory.states()).toEqual(states)
    expect(factory.sent).toHaveLength(requests)
    // A second attempt is the first one over again.
    if (answers.length === 2) expect(factory.sent[2]).toEqual(factory.sent[1])
    const isOpen = factory.states()[1] === 'submitting'
    expect(factory.read().shots[1]?.request !== undefined).toBe(isOpen)
    expect(readStoryboardDraft(DRAFT)?.shots.map(({ state }) => state)).toEqual(
      states.every(state => state === 'accepted') ? undefined : states,
    )
  })

  it('sends an unconfirmed shot again to the letter, after a reload and whatever the form says', async () => {
    const before = await openSeries()
    before.answers.push('ok', LOST, LOST)
    await before.submitSeries()
    expect(before.said).toEqual(['已提交 1/4 镜；其余镜头尚未提交，请查看标记后续拍'])

    const after = openFactory()
    expect(after.states()).toEqual(['accepted', 'submitting', 'skipped', 'skipped'])
    after.set({ modelId: 'plain', seconds: 12, ratio: '9:16' })
    // Sending it again may cost nothing.
    after.host.wallet = wallet(0)
    await after.submitSeries()
    expect(after.sent[0]).toEqual(before.sent[1])
    expect(after.sent[1]?.text).toContain('"model":"plain","prompt":"终点站","seconds":12')
    expect(after.states()).toEqual(Array(4).fill('accepted'))
  })

  it('sends nothing that the tab cannot keep', async () => {
    const factory = await openSeries()
    const refuse = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError')
    })
    await factory.submitSeries()
    refuse.mockRestore()
    expect(factory.sent).toEqual([])
    expect(factory.said).toEqual(['无法保存连拍进度，请允许本机存储后重试；尚未提交下一镜'])
    expect(factory.states()).toEqual(Array(4).fill('skipped'))
    expect(factory.host.onBatchDone).not.toHaveBeenCalled()
    await factory.submitSeries()
    expect(factory.states()).toEqual(Array(4).fill('accepted'))
  })

  it('keeps the key of a refused shot while its words stay the same', async () => {
    const factory = await openSeries()
    factory.answers.push(failure(400), 'ok', failure(400))
    await factory.submitSeries()
    const [first, , third] = factory.read().shots
    factory.editShot(third?.uid ?? '', { prompt: '换了说法' })
    await factory.submitSeries()
    expect(factory.sent[4]).toEqual(factory.sent[0])
    expect(factory.sent[5]?.key).not.toBe(factory.sent[2]?.key)
    expect(first?.error).toBe('FAILED')
  })

  it('does not begin what the balance cannot pay, and costs only what is still open', async () => {
    const factory = await openSeries()
    factory.host.wallet = wallet(15)
    await factory.submitSeries()
    expect(factory.sent).toEqual([])
    factory.host.wallet = wallet(16)
    factory.answers.push(failure(422))
    await factory.submitSeries()
    expect(factory.sent).toHaveLength(4)
    expect(factory.plan().cost).toBe(4_000_000)
  })

  it('is one run, however often it is asked for', async () => {
    const factory = await openSeries()
    await Promise.all([factory.submitSeries(), factory.submitSeries()])
    expect(factory.sent).toHaveLength(4)
  })
})

describe('a factory that is left', () => {
  async function leaveDuringThirdShot(successor?: () => Factory) {
    const factory = openFactory({ successor })
    factory.set({ story: '末班公交上' })
    await factory.generateStoryboard()
    const third = laterAnswer<void>()
    factory.answers.push('ok', 'ok', third.promise)
    const run = factory.submitSeries()
    await vi.waitFor(() => expect(factory.sent).toHaveLength(3))
    factory.leave()
    return {
      ...factory,
      answer: async () => {
        third.resolve()
        await run
      },
    }
  }

  it('sends no further shot, says so, and notes in the draft what was accepted meanwhile', async () => {
    const left = await leaveDuringThirdShot()
    // As after a reload of the page too.
    expect(openFactory().states()).toEqual(['accepted', 'accepted', 'submitting', 'skipped'])
    await left.answer()
    expect(left.sent).toHaveLength(3)
    expect(openFactory().states()).toEqual(['accepted', 'accepted', 'accepted', 'skipped'])
    expect(left.said).toEqual(['已提交 3/4 镜；其余镜头尚未提交，请查看标记后续拍'])
  })

  it('tells the one that has been opened since', async () => {
    let next: ReturnType<typeof openFactory> | undefined
    const left = await leaveDuringThirdShot(() => next ?? openFactory())
    next = openFactory()
    expect(next.states()[2]).toBe('submitting')
    await left.answer()
    expect(next.states()[2]).toBe('accepted')
    expect(next.accepted).toEqual(['task-of-2'])
  })

  it('writes nothing for a user who has signed out', async () => {
    const left = await leaveDuringThirdShot()
    sessionStorage.clear()
    await left.answer()
    expect(sessionStorage).toHaveLength(0)
  })
})

describe('the role picture', () => {
  const PICTURE = new Blob()

  it('is uploaded for each shot, and after a failure only for those that lack it', async () => {
    const factory = await openSeries()
    await factory.pickRole(PICTURE)
    const { uploadReferenceImage } = factory.host.api
    let uploads = 0
    uploadReferenceImage.mockImplementation(async () => {
      uploads += 1
      if (uploads === 3) throw failure(500, '断线')
      return { id: `ref-${uploads}`, expiresAt: '' }
    })
    await factory.submitSeries()
    expect(factory.sent).toEqual([])
    expect(factory.read().uploadFailure).toEqual({ shotNo: 3, reason: '断线' })
    expect(factory.states()).toEqual(Array(4).fill('skipped'))

    await factory.submitSeries()
    expect(uploads).toBe(5)
    expect(factory.sent.map(({ text }) => JSON.parse(text).referenceImageId)).toEqual(
      ['ref-1', 'ref-2', 'ref-4', 'ref-5'], // prettier-ignore
    )
  })

  it('holds the run back while it is compressed, and comes too late once it is removed', async () => {
    const factory = await openSeries()
    const picture = laterAnswer<string>()
    factory.compress.mockReturnValueOnce(picture.promise)
    const picked = factory.pickRole(PICTURE)
    await factory.submitSeries()
    expect(factory.sent).toEqual([])
    factory.removeRole()
    picture.resolve('data:image/jpeg;base64,BB')
    await picked
    expect(factory.read().roleDataUrl).toBeNull()
    expect(factory.plan().canSubmitSeries).toBe(true)
  })

  it('is known to be missing where only the rest of the draft came back, for as long as the series stays', async () => {
    await (await openSeries()).pickRole(PICTURE)
    expect(openFactory().read()).toMatchObject({
      roleDataUrl: 'data:image/jpeg;base64,AA',
      isRoleLost: false,
    })
    // A phone has ended the app, and kept what is small.
    sessionStorage.removeItem(`${DRAFT}.role`)
    openFactory().set({ seconds: 8 })
    const factory = openFactory()
    expect(factory.read()).toMatchObject({ roleDataUrl: null, isRoleLost: true, seconds: 8 })
    factory.leaveSeries()
    expect(factory.read().isRoleLost).toBe(false)
  })

  it('must be given up by the user before a model shoots without it', async () => {
    const factory = await openSeries()
    await factory.pickRole(PICTURE)
    factory.set({ modelId: 'plain' })
    await factory.submitSeries()
    expect(factory.sent).toEqual([])
    factory.set({ skipRoleRef: true })
    await factory.submitSeries()
    expect(factory.sent).toHaveLength(4)
    expect(factory.sent[0]?.text).toContain('"referenceImageId":null')
  })
})

describe('the storyboard', () => {
  it('is ordered under one key until it comes or is refused, also across a reload', async () => {
    const order = async (answer?: ReturnType<typeof failure>, choice = {}) => {
      const factory = openFactory()
      const { storyboard } = factory.host.api
      if (answer) storyboard.mockRejectedValueOnce(answer)
      factory.set({ story: '末班公交上', ...choice })
      await factory.generateStoryboard()
      const [call = []] = storyboard.mock.calls as unknown[][]
      return call[1]
    }
    const lost = await order(LOST, { shotCount: 6 })
    expect(await order(failure(409, 'IDEMPOTENCY_IN_PROGRESS'))).toBe(lost)
    expect(await order(failure(422))).toBe(lost)
    const next = await order()
    expect(next).not.toBe(lost)
    expect(await order()).not.toBe(next)
  })

  it('cannot be replaced while a shot may be paid for, nor shot while it is written anew', async () => {
    const factory = await openSeries()
    const { storyboard } = factory.host.api
    const writing = factory.generateStoryboard()
    await factory.submitSeries()
    expect(factory.sent).toEqual([])
    await writing
    factory.answers.push(LOST, LOST)
    await factory.submitSeries()
    await factory.generateStoryboard()
    expect(storyboard).toHaveBeenCalledTimes(2)
  })

  it('numbers its shots for good', async () => {
    const factory = await openSeries()
    factory.removeShot(factory.read().shots[2]?.uid ?? '')
    factory.addShot()
    expect(factory.read().shots.map(({ shotIndex }) => shotIndex)).toEqual([0, 1, 3, 4])
  })
})
