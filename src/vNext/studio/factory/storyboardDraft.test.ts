// @vitest-environment jsdom
import { beforeEach, describe, expect, it } from 'vitest'
import {
  parseStoryboardDraft,
  readStoryboardDraft,
  recordLateShotAcceptance,
  type StoryboardDraft,
  serializeStoryboardDraft,
  shouldKeepFactoryDraft,
  writeStoryboardDraft,
} from './storyboardDraft'

const KEY = 'draft'

/**
 * A valid body unless change spoils it; a field set to undefined vanishes in JSON.
 */
const payload = (change = {}) =>
  JSON.stringify({ model: 'm', prompt: '', seconds: 4, generateAudio: true, seriesId: 's', ...change })

/**
 * The second shot has number 3 at position 1, so a reader that numbered shots by position would
 * fail the round trip. Its request names series 's', as the draft does.
 */
const DRAFT = {
  story: '故事',
  seriesId: 's',
  title: '剧名',
  characterCard: null,
  hadRoleImage: true,
  settings: {
    modelId: 'm',
    seconds: 8,
    ratio: '9:16',
    generateAudio: false,
    skipRoleRef: false,
    roleDataUrl: 'data:image/jpeg;base64,AA',
  },
  shots: [
    { uid: 'one', shotIndex: 0, prompt: 'a', line: '', state: 'accepted', taskId: 't' },
    {
      uid: 'two',
      shotIndex: 3,
      request: { key: 'k', payload: payload() },
      prompt: 'b',
      line: '话',
      state: 'submitting',
      error: '断线',
    },
  ],
} as const satisfies StoryboardDraft

const [ACCEPTED, UNCONFIRMED] = DRAFT.shots
/**
 * The first shot stays sound, so a refusal must come from the second.
 */
const withShot = (shot: object) => ({ ...DRAFT, shots: [ACCEPTED, shot] })
const withPayload = (text: string) => withShot({ ...UNCONFIRMED, request: { key: 'k', payload: text } })
/**
 * Goes through JSON, as stored text does: fields that are undefined are absent when parsed.
 */
const read = (draft: unknown) => parseStoryboardDraft(JSON.stringify(draft))

beforeEach(() => sessionStorage.clear())

describe('the draft of a series', () => {
  it('comes back as it was', () => {
    expect(parseStoryboardDraft(serializeStoryboardDraft(DRAFT))).toEqual(DRAFT)
  })

  // One bad shot costs the whole draft. Each row spoils one thing: 1000 is just past the highest
  // shot number, 999, and a null seriesId is refused here because a shot holds a request.
  it.each([
    ['nothing', null],
    ['a list', []],
    ['no story', { ...DRAFT, story: undefined }],
    ['no list of shots', { ...DRAFT, shots: {} }],
    ['an unknown state', withShot({ ...ACCEPTED, state: 'done' })],
    ['an accepted shot without its task', withShot({ ...ACCEPTED, taskId: undefined })],
    ['a task that is null', withShot({ ...ACCEPTED, taskId: null })],
    ['an unconfirmed shot without its request', withShot({ ...UNCONFIRMED, request: undefined })],
    ['a request that is null', withShot({ ...ACCEPTED, request: null })],
    ['a request without a key', withShot({ ...UNCONFIRMED, request: { key: '', payload: payload() } })],
    ['an unreadable request', withPayload('{')],
    ['a request of another series', withPayload(payload({ seriesId: 'other' }))],
    ['a request for no time at all', withPayload(payload({ seconds: 0 }))],
    ['a request for no place', withPayload(payload({ shotIndex: 1000 }))],
    ['a request without a series', { ...DRAFT, seriesId: null }],
  ])('is refused whole for %s', (_, draft) => {
    expect(read(draft)).toBeNull()
  })

  // Bad settings are less grave than bad shots: they are left out together, even if one field is
  // wrong, and the rest returns.
  it.each([
    { ratio: '2:1' },
    { ratio: undefined },
    { seconds: null },
    { roleDataUrl: 'https://elsewhere.example/face.jpg' },
  ])('comes back without settings such as %j', change => {
    const { settings: _, ...rest } = DRAFT
    expect(read({ ...DRAFT, settings: { ...DRAFT.settings, ...change } })).toEqual(rest)
  })

  it('drops places that no shot can have', () => {
    // 2.5 is no whole number and 7 is no text, so both fields go while the shot stays. The extra
    // field is not copied either.
    const draft = read(withShot({ ...ACCEPTED, shotIndex: 2.5, uid: 7, extra: true }))
    expect(draft?.shots[1]).toEqual({ prompt: 'a', line: '', state: 'accepted', taskId: 't' })
  })

  // With shots listed, the open ones alone decide: 2 of 3 accepted is kept, 3 of 3 is not, despite
  // the story. Without shots, a series or a story that is more than spaces is enough.
  it.each([
    [{ story: ' ', seriesId: null, shotCount: 0, acceptedCount: 0 }, false],
    [{ story: '从前', seriesId: null, shotCount: 0, acceptedCount: 0 }, true],
    [{ story: '', seriesId: 's', shotCount: 0, acceptedCount: 0 }, true],
    [{ story: '从前', seriesId: 's', shotCount: 3, acceptedCount: 2 }, true],
    [{ story: '从前', seriesId: 's', shotCount: 3, acceptedCount: 3 }, false],
  ])('%j is worth keeping: %s', (state, expected) => {
    expect(shouldKeepFactoryDraft(state)).toBe(expected)
  })

  it('learns of a late acceptance only for the very request that it holds', () => {
    writeStoryboardDraft(KEY, DRAFT)
    // The first call has the wrong series and the second an outdated key; either must leave the
    // draft untouched, role picture included.
    recordLateShotAcceptance(KEY, 'other', 'two', 'k', 'late')
    recordLateShotAcceptance(KEY, 's', 'two', 'older', 'late')
    expect(readStoryboardDraft(KEY)).toEqual(DRAFT)
    recordLateShotAcceptance(KEY, 's', 'two', 'k', 'late')
    // Acceptance removes the request and the error, so the expected shot is built without them.
    const { request: _, error: __, ...shot } = UNCONFIRMED
    expect(readStoryboardDraft(KEY)?.shots[1]).toEqual({ ...shot, state: 'accepted', taskId: 'late' })
    sessionStorage.clear()
    // With no draft to read, the series cannot match, and the call must not create one.
    recordLateShotAcceptance(KEY, 's', 'two', 'k', 'late')
    expect(sessionStorage).toHaveLength(0)
  })
})
