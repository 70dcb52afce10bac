/*
 * Checks how two edits of one record are laid over each other field by field, and how an update is
 * cut down to what differs. A table row names only what each side changed; both sides are filled
 * up from the same `before`.
 */
import { describe, expect, it } from 'vitest'
import { changedFields, mergeChanges, mergeLists, type SharedFields } from './mergeChanges'

interface Form {
  readonly name: string
  readonly price: string
  readonly members: readonly string[]
}

const before: Form = { name: '旧名', price: '10', members: ['a', 'b'] }

/**
 * Amounts compare as numbers, so '10.00' is no change from '10'. Members have a `merge` that gives
 * a list in any case and so cannot end in a conflict.
 */
const fields: SharedFields<Form> = {
  name: { label: '名称' },
  price: { label: '价格', meaning: Number },
  members: { label: '成员', merge: mergeLists() },
}

describe('one’s own changes over a record that others have changed', () => {
  // In the row of lists mine drops 'a' and adds 'c', theirs drops 'b' and adds 'd': both removals
  // count, and 'c' and 'd' remain.
  it.each<[string, Partial<Form>, Partial<Form>, Partial<Form>, string[]]>([
    ['only I changed it', { name: '我的' }, {}, { name: '我的' }, []],
    ['only they changed it', {}, { name: '他们的' }, { name: '他们的' }, []],
    ['each another field', { name: '我的' }, { price: '20' }, { name: '我的', price: '20' }, []],
    ['both to the same', { price: '20' }, { price: '20.0' }, { price: '20' }, []],
    ['both to something else', { price: '12' }, { price: '20' }, { price: '12' }, ['price']],
    ['another spelling is no change', { price: '10.00' }, { price: '20' }, { price: '20' }, []],
    ['a space before the next word', { name: '旧名 ' }, { price: '20' }, { name: '旧名 ', price: '20' }, []],
    ['lists', { members: ['b', 'c'] }, { members: ['a', 'd'] }, { members: ['c', 'd'] }, []],
  ])('%s', (_, mine, theirs, merged, conflicts) => {
    expect(mergeChanges(fields, before, { ...before, ...mine }, { ...before, ...theirs })).toEqual({
      merged: { ...before, ...merged },
      conflicts,
    })
  })
})

it('sends what differs, also what was emptied', () => {
  // `tags` is compared by its JSON text, so another array with the same content is no change.
  const stored = { name: '旧名', intro: '一句话', tags: ['a'] as string[] | undefined }
  expect(changedFields(stored, { name: '旧名', intro: '', tags: ['a'] })).toEqual({ intro: '' })
})
