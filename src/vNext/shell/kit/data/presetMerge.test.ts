/*
 * Checks which preset fields an edit has changed, and that such an edit laid over a newer version
 * keeps the local text where both sides wrote another.
 */
import { expect, it } from 'vitest'
import { mergePresetChanges, presetChanges } from './presetMerge'

const base = { name: 'a', intro: null, body: 'text', defaultModel: 'm' }

it('names what an edit changed', () => {
  expect(presetChanges(base, { ...base, intro: 'i', defaultModel: null })).toEqual({
    intro: 'i',
    defaultModel: null,
  })
  expect(presetChanges(base, { ...base })).toEqual({})
})

it.each([
  ['different fields', { body: 'mine' }, { intro: 'theirs' }, { body: 'mine', intro: 'theirs' }, []],
  ['the same new text', { name: 'b' }, { name: 'b' }, { name: 'b' }, []],
  ['two new texts', { name: 'b', body: 'x' }, { name: 'c' }, { name: 'b', body: 'x' }, ['name']],
])('merges %s', (_case, mine, theirs, merged, conflicts) => {
  // `updatedAt` is none of the compared fields: it has to come through from the latest version
  // untouched.
  const latest = { ...base, ...theirs, updatedAt: 'later' }
  expect(mergePresetChanges(base, { ...base, ...mine }, latest)).toEqual({
    merged: { ...latest, ...merged },
    conflicts,
  })
})
