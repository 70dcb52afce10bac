// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApiError } from '../../../core/errors'
import { playAudioClip } from '../../../shell/kit/device/audioClip'
import { laterAnswer } from '../../../testing/laterAnswer'
import { conversation, fakeChat, openComposer } from '../../testing/fakeChat'
import { createHoldToTalk } from './holdToTalk'
import { RecordError, type VoiceRecording } from './recorder'

beforeEach(() => {
  vi.useFakeTimers()
  sessionStorage.clear()
  localStorage.setItem('qc.voice.micExplained', '1')
})
afterEach(() => vi.useRealTimers())

function setUp(transcribe: () => Promise<{ text: string }> = async () => ({ text: '你好' })) {
  const chat = fakeChat({ conversation: conversation('a') })
  const { composer, toasts } = openComposer(chat, { speech: { transcribe } })
  const recording = { stop: vi.fn(async () => 'data:audio/webm,x'), cancel: vi.fn() }
  const start = vi.fn(async (_signal: AbortSignal): Promise<VoiceRecording> => recording)
  const voice = createHoldToTalk(composer, start)
  const speak = async (ms: number, slide = 0) => {
    voice.press(500)
    await vi.advanceTimersByTimeAsync(ms)
    voice.move(500 - slide)
    voice.release()
    await vi.advanceTimersByTimeAsync(0)
  }
  return {
    chat,
    composer,
    toasts,
    recording,
    start,
    voice,
    speak,
    draft: () => composer.store.getState().draft,
  }
}

it('adds what was said to the draft', async () => {
  const { composer, speak, draft } = setUp()
  composer.setDraft('先说  ')
  await speak(1000)
  expect(draft()).toBe('先说 你好')
  expect(composer.store.getState().voiceTranscribing).toBe(false)
})

it('silences the voice of a character, which would be written down too', async () => {
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
  playAudioClip('data:,voice')
  await setUp().speak(1000)
  expect(pause).toHaveBeenCalledOnce()
})

it.each([
  ['a tap', 300, 0, ['按住说话，松开发送']],
  ['a slide upwards', 1000, 61, []],
])('records nothing at %s', async (_gesture, ms, slide, said) => {
  const { speak, recording, toasts, draft } = setUp()
  await speak(ms, slide)
  expect(recording.stop).not.toHaveBeenCalled()
  expect(recording.cancel).toHaveBeenCalled()
  expect([toasts, draft()]).toEqual([said, ''])
})

it('gives up a microphone that opens after the release', async () => {
  const { voice, start, recording, toasts } = setUp()
  const opening = laterAnswer<VoiceRecording>()
  start.mockReturnValueOnce(opening.promise)
  voice.press(0)
  voice.release()
  expect(start.mock.lastCall?.[0].aborted).toBe(true)
  opening.resolve(recording)
  await vi.advanceTimersByTimeAsync(0)
  expect(recording.cancel).toHaveBeenCalled()
  expect(toasts).toEqual([])
})

it('explains itself before the first recording', async () => {
  localStorage.clear()
  const { voice, start } = setUp()
  voice.press(0)
  expect(start).not.toHaveBeenCalled()
  expect(voice.store.getState().isExplaining).toBe(true)
  voice.confirmExplanation()
  voice.press(0)
  expect(start).toHaveBeenCalled()
})

it('brings the text back to the conversation in which it was spoken', async () => {
  const answer = laterAnswer<{ text: string }>()
  const { chat, speak, toasts, draft } = setUp(() => answer.promise)
  await speak(1000)
  chat.store.setState({ conversation: conversation('b') })
  answer.resolve({ text: '给 A 的话' })
  await vi.advanceTimersByTimeAsync(0)
  expect([draft(), toasts]).toEqual(['', ['转写完成，文字已放回发起时的对话']])
  expect(sessionStorage.getItem('qc.vnext.chat.draft.u1.a')).toContain('给 A 的话')
  chat.store.setState({ conversation: conversation('a') })
  expect(draft()).toBe('给 A 的话')
})

it.each([
  ['a slow server', () => new Promise<never>(() => {}), '转文字超时，请重试', false],
  [
    'an empty recording',
    async () => Promise.reject(new RecordError('RECORD_FAILED', '')),
    '录音失败，请重试',
    false,
  ],
  [
    'a server without speech',
    async () => Promise.reject(createApiError({ code: 'TRANSCRIBE_UNCONFIGURED', message: 'x' })),
    '语音输入暂未开放',
    true,
  ],
])('says what went wrong: %s', async (_case, transcribe, text, isUnavailable) => {
  const { speak, voice, toasts } = setUp(transcribe)
  await speak(1000)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(toasts).toEqual([text])
  expect(voice.store.getState().isUnavailable).toBe(isUnavailable)
})
