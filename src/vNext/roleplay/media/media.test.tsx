// @vitest-environment jsdom
import { act } from 'react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { RoleplayApi } from '../../core/api/QichuanApi'
import type { RoleCardDetail, RoleplayStatus, TtsResult } from '../../core/api/types'
import { SessionContext } from '../../core/contexts'
import { demoAuthResult } from '../../core/demo/session'
import { createApiError } from '../../core/errors'
import { createMemorySessionStore } from '../../core/session/memory'
import { laterAnswer, openTestPart, type TestPage } from '../../testing/openTestPart'
import { RoleplayTtsButton } from '../RoleplayTtsButton'
import { useRoleplayCard } from '../roleplayCard'
import { useRoleplayMedia } from '../roleplayMedia'

const revoked = vi.fn<(url: string) => void>()
const played: string[] = []
let page: TestPage

const open = async (roleplay: Partial<RoleplayApi>) => {
  page = await openTestPart(null, { roleplay }, { strict: true })
}

beforeEach(() => {
  vi.useFakeTimers()
  let urls = 0
  Object.assign(URL, { createObjectURL: () => `blob:${++urls}`, revokeObjectURL: revoked })
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(function (this: HTMLMediaElement) {
    played.push(this.src)
    return Promise.resolve()
  })
})

afterEach(async () => {
  await page.close()
  await vi.runAllTimersAsync()
  vi.useRealTimers()
  vi.restoreAllMocks()
  revoked.mockReset()
  played.length = 0
})

function Picture({ card = 'c1', url = '/v1' }: { card?: string; url?: string | null }) {
  const { src, failed, retry } = useRoleplayMedia(card, 'portrait', url)
  return (
    <button type="button" onClick={retry}>
      {src ?? (failed ? 'failed' : 'loading')}
    </button>
  )
}

it('loads a picture once for all views and lets go of it half a minute after the last one', async () => {
  const mediaContent = vi.fn(async () => new Blob(['x']))
  await open({ mediaContent })
  await page.show([<Picture key="a" />, <Picture key="b" />])
  expect([page.element.textContent, mediaContent.mock.calls.length]).toEqual(['blob:1blob:1', 1])

  await page.show(<Picture key="a" />)
  await vi.advanceTimersByTimeAsync(40_000)
  expect(revoked).not.toHaveBeenCalled()

  await page.show(null)
  await vi.advanceTimersByTimeAsync(20_000)
  await page.show(<Picture />)
  await page.show(null)
  await vi.advanceTimersByTimeAsync(29_000)
  expect([mediaContent.mock.calls.length, revoked.mock.calls.length]).toEqual([1, 0])
  await vi.advanceTimersByTimeAsync(1_000)
  expect(revoked.mock.calls).toEqual([['blob:1']])
})

it('shows inline pictures as they are, and tries a failed one again on request', async () => {
  const mediaContent = vi.fn(async () => new Blob(['x'])).mockRejectedValueOnce(new Error('offline'))
  await open({ mediaContent })
  await page.show([<Picture key="a" url="data:image/png,x" />, <Picture key="b" url={null} />])
  expect([page.element.textContent, mediaContent.mock.calls.length]).toEqual(['data:image/png,xfailed', 0])

  await page.show(<Picture card="c2" />)
  expect(page.element.textContent).toBe('failed')
  await page.click('button')
  expect(page.element.textContent).toBe('blob:1')
})

it('keeps at most 48 pictures while some of them are idle', async () => {
  await open({ mediaContent: async () => new Blob(['x']) })
  await page.show(
    Array.from({ length: 50 }, (_, index) => `many-${index}`).map(card => <Picture key={card} card={card} />),
  )
  await page.show(null)
  expect(revoked.mock.calls).toEqual([['blob:1'], ['blob:2']])
})

function CardName({ id }: { id: string }) {
  return useRoleplayCard({ kind: 'roleplay', characterId: id })?.name ?? '-'
}

it('asks for a card once in five minutes, also after a failure', async () => {
  const detail = vi.fn(async (id: string) => {
    if (id === 'gone') throw createApiError({ code: 'NOT_FOUND', message: '' })
    return { id, name: `[${id}]` } as RoleCardDetail
  })
  await open({ detail })
  await page.show([<CardName key="1" id="a" />, <CardName key="2" id="a" />, <CardName key="3" id="gone" />])
  expect([page.element.textContent, detail.mock.calls.length]).toEqual(['[a][a]-', 2])

  await page.show(<CardName id="gone" />)
  expect([page.element.textContent, detail.mock.calls.length]).toEqual(['-', 2])
  await vi.advanceTimersByTimeAsync(300_000)
  await page.show(<CardName key="later" id="a" />)
  expect(detail).toHaveBeenCalledTimes(3)
})

const voice = { audio: { id: 't1', url: '/t1' } } as TtsResult
const speaking = { tts: { available: true, pricePerKcharMicrounits: 1 } } as RoleplayStatus
const status = async () => speaking

it('fetches a voice once, and lets one clip speak at a time', async () => {
  const tts = vi.fn(async () => voice)
  await open({ status, tts, ttsContent: async () => new Blob(['x']) })
  await page.show([
    <RoleplayTtsButton key="1" messageId="m1" />,
    <RoleplayTtsButton key="2" messageId="m2" />,
  ])
  await page.click('button:first-child')
  expect(page.element.textContent).toBe('停止语音')
  await page.click('button:nth-of-type(2)')
  expect(page.element.textContent).toBe('语音停止')
  await page.click('button:first-child')
  expect([page.element.textContent, tts.mock.calls.length]).toEqual(['停止语音', 2])
  expect(played).toEqual(['blob:1', 'blob:2', 'blob:1'])
  await page.click('button:first-child')
  expect(page.element.textContent).toBe('语音语音')
})

it('plays nothing to another user, however late the page learns of the change', async () => {
  const answer = laterAnswer<TtsResult>()
  await open({ status, tts: () => answer.promise, ttsContent: async () => new Blob(['x']) })
  const store = createMemorySessionStore(demoAuthResult)
  await page.show(
    <SessionContext value={{ user: demoAuthResult.user, store }}>
      <RoleplayTtsButton messageId="m1" />
    </SessionContext>,
  )
  await page.click('播放角色语音')
  expect(page.text()).toBe('生成中…')
  await act(() => store.clear())
  expect(page.text()).toBe('语音')
  await act(async () => answer.resolve(voice))
  expect([page.text(), played]).toEqual(['语音', []])
})

it.each([
  ['ROLEPLAY_TTS_EMPTY', 'x', '这条回复没有可朗读的台词'],
  ['BUSY', '太忙了', '太忙了'],
  ['BUSY', '', '语音生成失败，请重试'],
])('says why there is no voice: %s %s', async (code, message, text) => {
  await open({ status, tts: () => Promise.reject(createApiError({ code, message })) })
  await page.show(<RoleplayTtsButton messageId="m1" />)
  await page.click('button')
  expect(page.element.textContent).toBe(`语音${text}`)
})
