// @vitest-environment jsdom
import { afterEach, describe, expect, it, vi } from 'vitest'
import { playAudioClip, stopAudioClip } from './audioClip'
import { blobToBase64 } from './blobs'
import { copyToClipboard } from './clipboard'
import { isMobileDevice } from './deviceKind'
import { isAbortError, isHttp401Error } from './failureKind'
import { waitFrames } from './timing'

// The stubbed navigator and requestAnimationFrame would otherwise carry over into later tests.
afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

describe('copyToClipboard', () => {
  it('copies through a text area where the browser has no clipboard, and tidies up', async () => {
    let copied = ''
    // jsdom brings no execCommand of its own. At the moment of the call the focused element must
    // be the text area, so its value is what a browser would copy.
    document.execCommand = vi.fn(() => {
      copied = (document.activeElement as HTMLTextAreaElement).value
      return true
    })
    document.body.innerHTML = '<button>复制</button>'
    const button = document.querySelector('button')
    // Gives the copy a focus to put back, which the last expectation looks for.
    button?.focus()
    expect(await copyToClipboard('栖川')).toBe(true)
    expect(copied).toBe('栖川')
    expect(document.body.children).toHaveLength(1)
    expect(document.activeElement).toBe(button)
  })

  it('reports what did not reach the clipboard', async () => {
    document.execCommand = vi.fn(() => false)
    expect(await copyToClipboard('栖川')).toBe(false)
    expect(await copyToClipboard('')).toBe(false)
    // The one call belongs to '栖川'; an empty text is turned away before any way of copying is
    // tried.
    expect(document.execCommand).toHaveBeenCalledTimes(1)
  })
})

// The first error has an empty message, so its name alone must be enough. The next two need both
// spellings of the word to count, in an Error as well as in a bare string.
it.each([
  [new DOMException('', 'AbortError'), true],
  [new Error('Share Canceled by user'), true],
  ['request cancelled', true],
  [new Error('Failed to fetch'), false],
  [null, false],
])('%s was called off: %s', (error, isAbort) => expect(isAbortError(error)).toBe(isAbort))

// A 401 inside a longer number must not count, and neither must one that follows 'HTTP status'.
it.each([
  [{ code: 'HTTP_401' }, true],
  [new Error('HTTP: 401 Unauthorized'), true],
  ['HTTP 1401', false],
  [new Error('HTTP status 401'), false],
])('%j was refused for want of a session: %s', (error, isRefused) => {
  expect(isHttp401Error(error)).toBe(isRefused)
})

// An iPad can present itself as a Macintosh, so the second and third cases differ in nothing but
// their touch points.
it.each([
  [{ userAgent: 'Mozilla/5.0 (Linux; Android 15)' }, true],
  [{ userAgent: 'Macintosh', platform: 'MacIntel', maxTouchPoints: 5 }, true],
  [{ userAgent: 'Macintosh', platform: 'MacIntel', maxTouchPoints: 0 }, false],
  [{ userAgent: '', userAgentData: { mobile: true } }, true],
])('%j is a phone or tablet: %s', (navigator, isMobile) => {
  vi.stubGlobal('navigator', navigator)
  expect(isMobileDevice()).toBe(isMobile)
})

// Each of the two characters takes three bytes in UTF-8, and six bytes make eight base64
// characters without padding.
it('puts the bytes of a Chinese text into base64', async () => {
  expect(await blobToBase64(new Blob(['栖川']))).toBe('5qCW5bed')
})

it('plays one clip at a time and tells each owner once that it ended', async () => {
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
  // Stopping a clip that has not begun makes the browser reject its start.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValueOnce(new Error('stopped')).mockResolvedValue()
  const ended: string[] = []
  playAudioClip('data:,first', () => ended.push('first'))
  const second = playAudioClip('data:,second', () => ended.push('second'))
  // Lets the rejected start of the first clip reach its handler. By then the second clip is the
  // active one, so that late stop changes nothing and 'first' is listed once.
  await Promise.resolve()
  expect(ended).toEqual(['first'])
  second.onended?.(new Event('ended'))
  // The ended handler has already cleared the active clip, so this call finds nothing to stop and
  // 'second' is not reported again.
  stopAudioClip()
  expect(ended).toEqual(['first', 'second'])
  // As a phone call does.
  playAudioClip('data:,third', () => ended.push('third')).onpause?.(new Event('pause'))
  expect(ended).toEqual(['first', 'second', 'third'])
})

it('does not wait for frames that a hidden page never draws', async () => {
  // The stub takes the callback and never runs it, so the wait can only end by something other
  // than a frame.
  vi.stubGlobal('requestAnimationFrame', () => 1)
  await expect(waitFrames(2, 5)).resolves.toBeUndefined()
})
