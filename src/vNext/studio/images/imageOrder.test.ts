import { expect, it } from 'vitest'
import { createApiError } from '../../core/errors'
import { MASK_EDIT_PROMPT_PREFIX } from '../../core/storage/maskEdit'
import { isDefiniteFailure } from '../shared/outcomes'
import type { ImageFormState } from './imageFormState'
import { createImageOrder, isFormReady, maskedOverflow } from './imageOrder'
import { nearestImageSize } from './imageSizes'

const FORM: ImageFormState = {
  modelId: 'm',
  prompt: ' 江边 ',
  size: '1024x768',
  count: 2,
  references: { self: null, target: null },
  slotJobs: {},
  edit: null,
}
const EDIT = { base: 'B', measures: { width: 30, height: 40 }, mask: null }
const MASK = { overlay: 'O', composite: 'C' }

const bodyText = (form: Partial<ImageFormState>) =>
  JSON.stringify(createImageOrder({ ...FORM, ...form }, true).body)

it('writes the request in the order by which the backend recognises a repeat', () => {
  expect(bodyText({})).toBe('{"model":"m","prompt":"江边","n":2,"size":"1024x768"}')
  expect(bodyText({ prompt: '', references: { self: 'S', target: 'T' } })).toBe(
    '{"model":"m","prompt":"按参考图生成","n":2,"size":"1024x768","images":[{"purpose":"self","dataUrl":"S"},{"purpose":"target","dataUrl":"T"}]}',
  )
  expect(bodyText({ edit: { ...EDIT, mask: MASK }, references: { self: 'S', target: 'T' } })).toBe(
    `{"model":"m","prompt":"${MASK_EDIT_PROMPT_PREFIX}江边","n":2,"size":"1024x768","editAspectRatio":{"width":30,"height":40},"images":[{"purpose":"base","dataUrl":"C"},{"purpose":"target","dataUrl":"T"}]}`,
  )
})

it.each<[string, Partial<ImageFormState>, boolean]>([
  ['a description', {}, true],
  ['nothing', { prompt: ' ' }, false],
  ['a reference picture alone', { prompt: '', references: { self: 'S', target: null } }, true],
  ['a picture still being compressed', { slotJobs: { target: 1 } }, false],
  ['an edit without a word', { prompt: '', edit: EDIT }, false],
  ['an edit whose shape is not known yet', { edit: { ...EDIT, measures: null } }, false],
  [
    'a masked edit of the greatest length',
    { prompt: '字'.repeat(1931), edit: { ...EDIT, mask: MASK } },
    true,
  ],
  ['one letter more', { prompt: '字'.repeat(1932), edit: { ...EDIT, mask: MASK } }, false],
])('judges a form with %s', (_, form, isReady) => {
  const given = { refSupported: true, generating: false, insufficient: false }
  expect(isFormReady({ ...FORM, ...form }, given)).toBe(isReady)
  if (form.prompt?.length === 1932) expect(maskedOverflow({ ...FORM, ...form })).toBe(1)
})

it.each([
  ['a refusal', 400, 'PROMPT_BLOCKED', true, true],
  ['a server in trouble', 502, 'SERVER_ERROR', false, false],
  ['a cut connection', undefined, 'NETWORK_ERROR', false, false],
  ['a first attempt that still runs', 409, 'IDEMPOTENCY_IN_PROGRESS', false, false],
  ['being turned away at the door', 429, 'RATE_LIMITED', true, false],
])(
  'knows whether %s ends a generation, the first time and when repeated',
  (_, status, code, first, again) => {
    const error = createApiError({ code, status, message: '' })
    expect([isDefiniteFailure(error), isDefiniteFailure(error, true)]).toEqual([first, again])
  },
)

it.each([
  [3, 4, '768x1024'],
  [500, 500, '1024x1024'],
  [1920, 1080, '1024x768'],
])('finds the size nearest to %i by %i', (width, height, size) => {
  expect(nearestImageSize({ width, height })).toBe(size)
})
