import { describe, expect, it } from 'vitest'
import { allowedVideoRatios, constrainVideoRatio, fixedVideoAudio, isImageToVideoRequest } from './videoFrame'
import { adoptVideoSeconds, clampVideoSeconds, videoSecondsRules } from './videoSeconds'

const seconds = (...tags: string[]) => videoSecondsRules(tags.map(tag => `video-seconds-${tag}`))

describe('how long a video may be', () => {
  it.each([
    [[], 4, 15, 4, [4, 8, 12], null, 1],
    [['min-5', 'default-10'], 5, 15, 10, [8, 10, 12], null, 1],
    [['min-10'], 10, 15, 10, [10, 12], null, 1],
    [['default-15'], 4, 15, 15, [4, 8, 12, 15], null, 1],
    [['min-6', 'min-9', 'default-5'], 9, 15, 9, [9, 12], null, 1],
    [['only-10', 'only-5'], 5, 10, 5, [5, 10], [5, 10], 5],
    [['only-4', 'only-6', 'only-10'], 4, 10, 4, [4, 6, 10], [4, 6, 10], 1],
    [['min-8', 'only-5', 'only-10', 'only-15'], 10, 15, 10, [10, 15], [10, 15], 5],
    [['default-7', 'only-6', 'only-8'], 6, 8, 8, [6, 8], [6, 8], 2],
    [['min-8', 'only-5'], 8, 15, 8, [8, 12], null, 1],
    [['min-3', 'default-16', 'only-20', 'min-9s', 'only--5'], 4, 15, 4, [4, 8, 12], null, 1],
  ])('%j', (tags, minSeconds, maxSeconds, defaultSeconds, presets, allowedSeconds, step) =>
    expect(seconds(...tags)).toEqual({
      ...{ minSeconds, maxSeconds, defaultSeconds, presets, allowedSeconds, step },
    }),
  )

  it.each([
    [7.5, [], 8],
    [0, ['min-6'], 6],
    [Number.NaN, ['min-6', 'default-9'], 9],
    [7, ['only-4', 'only-6', 'only-10'], 6],
    [8, ['only-4', 'only-6', 'only-10'], 10],
  ])('takes %d typed under %j as %d', (typed, tags, taken) =>
    expect(clampVideoSeconds(typed, seconds(...tags))).toBe(taken),
  )

  it.each([
    [4, ['min-8', 'default-10'], 10],
    [15, ['only-5', 'only-10'], 10],
    [9, ['min-8', 'default-10'], 9],
    [Number.NaN, ['min-8', 'default-10'], 10],
  ])('turns %d into another model’s length under %j: %d', (before, tags, after) =>
    expect(adoptVideoSeconds(before, seconds(...tags))).toBe(after),
  )
})

describe('frame, reference picture and sound', () => {
  it.each([
    [[], true, '21:9', '21:9'],
    [['video-ratio-basic'], false, '21:9', null],
    [['video-ratio-basic'], false, '1:1', '1:1'],
    [['video-ratio-basic', 'video-ratio-fixed'], false, '1:1', null],
    [['video-ratio-image-auto'], false, '4:3', '4:3'],
    [['video-ratio-image-auto'], true, '4:3', null],
  ] as const)('%j, from a picture: %j, %s → %s', (capabilities, fromImage, chosen, sent) =>
    expect(constrainVideoRatio(chosen, allowedVideoRatios({ capabilities, fromImage }))).toBe(sent),
  )

  it('sends a picture only to models that take one', () => {
    const asks = { imageRefSupported: true, fromImage: false, imageOnly: false }
    expect(isImageToVideoRequest(asks)).toBe(false)
    expect(isImageToVideoRequest({ ...asks, imageOnly: true })).toBe(true)
    expect(isImageToVideoRequest({ ...asks, fromImage: true })).toBe(true)
    expect(isImageToVideoRequest({ ...asks, fromImage: true, imageRefSupported: false })).toBe(false)
  })

  it('knows whose choice the sound is', () => {
    expect(fixedVideoAudio(['video-audio-off'])).toBeNull()
    expect(fixedVideoAudio(['video-audio-fixed'])).toBe(true)
    expect(fixedVideoAudio(['video-audio-off', 'video-audio-fixed'])).toBe(false)
  })
})
