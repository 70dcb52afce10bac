/*
 * Checks the rules that turn a model's capabilities into editor state and back. The first tables
 * cover the opening billing mode and the capability list after a save; the rest covers video
 * options, which are stored as capability strings. Orders are compared too, so a change in the
 * order of writing fails here.
 */
import { describe, expect, it } from 'vitest'
import type { ModelCapability } from '../../../core/api/types'
import { type BillingMode, capabilitiesForSave, initialPriceMode, isOnAnyShelf } from './capabilities'
import {
  parseVideoSeconds,
  type VideoOptions,
  videoOptionsFromCapabilities,
  videoOptionsToCapabilities,
} from './videoOptions'

const can = (...capabilities: ModelCapability[]) => ({ capabilities })
const NO_OPTIONS = videoOptionsFromCapabilities(null)

// Rows with several matches fix the precedence: "Speech-IMAGE-1" is tts because that pattern is
// tested before image, and image with video opens as video.
it.each([
  [null, '', 'token'],
  [null, 'Speech-IMAGE-1', 'tts'],
  [null, 'gpt-Image-2', 'image'],
  [can('text', 'image'), '', 'token'],
  [can('image', 'video'), '', 'video'],
  [can('tts'), '', 'tts'],
  [can(), '', 'token'],
])('%j from "%s" is priced by %s', (model, upstream, mode) => {
  expect(initialPriceMode(model, upstream)).toBe(mode)
})

describe('a save', () => {
  const drop = { vision: false, dropSide: true }
  const keep = { vision: false, dropSide: false }
  it.each<[string, ModelCapability[] | null, BillingMode, typeof keep & { keepsChat?: boolean }, string]>([
    ['makes a new chat model', null, 'token', { ...keep, vision: true }, 'text vision'],
    ['adds the chat to a picture model', ['image', 'files'], 'token', keep, 'image files text'],
    ['takes vision away', ['vision', 'text'], 'token', keep, 'text'],
    ['makes a new video model', null, 'video', keep, 'video'],
    ['keeps the chat unless told', ['text', 'vision'], 'image', keep, 'text vision image'],
    ['drops the chat', ['text', 'vision', 'tools'], 'image', { ...keep, keepsChat: false }, 'tools image'],
    ['drops the side shelf', ['text', 'video'], 'video', drop, 'text'],
    ['leaves no shelf', ['video', 'files'], 'video', drop, 'files'],
  ])('%s', (_, before, mode, choices, after) => {
    // A null list stays null and stands for a new model. Joining also checks order: a Set keeps
    // insertion order, so what is added lands at the end.
    expect(capabilitiesForSave(before && can(...before), mode, choices).join(' ')).toBe(after)
  })

  it('knows a model that nobody could find', () => {
    expect([isOnAnyShelf(['files', 'vision']), isOnAnyShelf(['files', 'tts'])]).toEqual([false, true])
  })
})

describe('video options', () => {
  it('are written over the old ones', () => {
    const options = {
      ...NO_OPTIONS,
      secondsMin: '5',
      audio: 'off',
      ratio: 'basic',
      ratioImageAuto: true,
    } as const
    // The old minimum of 6 gives way to 5 instead of standing beside it.
    expect(videoOptionsToCapabilities(['text', 'video', 'video-seconds-min-6'], options)).toEqual([
      'text',
      'video',
      'video-ratio-basic',
      'video-audio-fixed',
      'video-audio-off',
      'video-seconds-min-5',
    ])
  })

  it('read back as they were written', () => {
    const options: VideoOptions = {
      imageRef: true,
      imageOnly: true,
      ratio: 'fixed',
      ratioImageAuto: true,
      audio: 'on',
      secondsMin: '5',
      secondsDefault: '10',
      secondsOnly: '5,10',
    }
    expect(videoOptionsFromCapabilities(can(...videoOptionsToCapabilities([], options)))).toEqual(options)
  })

  // The larger minimum wins, 8 over 6. The lone audio-off entry changes nothing, since the result
  // keeps the audio of NO_OPTIONS.
  it('read the strictest of several lengths', () => {
    const model = can('video-seconds-min-6', 'video-seconds-min-8', 'video-audio-off')
    expect(videoOptionsFromCapabilities(model)).toEqual({ ...NO_OPTIONS, secondsMin: '8' })
  })

  // Lengths come back sorted and without duplicates. Blank text is an empty list, but one bad
  // entry makes the whole result null.
  it.each([
    ['10、5 5，15', [5, 10, 15]],
    ['  ', []],
    ['16', null],
    ['3', null],
    ['005', null],
    ['5.5', null],
    ['5,five', null],
  ])('take "%s" as the lengths %j', (text, seconds) => expect(parseVideoSeconds(text)).toEqual(seconds))
})
