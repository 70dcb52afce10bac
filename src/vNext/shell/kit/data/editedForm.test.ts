import { expect, it } from 'vitest'
import { rebase } from './editedForm'
import { mergeLists, type SharedFields } from './mergeChanges'

interface Form {
  readonly name: string
  readonly members: readonly string[]
}

const fields: SharedFields<Form> = {
  name: { label: '名称' },
  members: { label: '成员', merge: mergeLists() },
}
const before: Form = { name: '旧名', members: ['a', 'b'] }

it.each<[string, { sent: Partial<Form>; form: Partial<Form>; now: Partial<Form> }, Partial<Form>]>([
  [
    'words changed back stay so when the older ones have arrived',
    { sent: { name: '我的' }, form: {}, now: { name: '我的' } },
    {},
  ],
  [
    'words changed once more are no contradiction to the older ones',
    { sent: { name: '我的' }, form: { name: '又改' }, now: { name: '我的' } },
    { name: '又改' },
  ],
  [
    'what was added, sent and taken out again is out, and a colleague’s addition stays',
    { sent: { members: ['a', 'b', 'mine'] }, form: {}, now: { members: ['a', 'b', 'mine', 'theirs'] } },
    { members: ['a', 'b', 'theirs'] },
  ],
])('after a lost answer, %s', (_, { sent, form, now }, expected) => {
  const edited = { before, form: { ...before, ...form }, sent: { ...before, ...sent } }
  const rebased = rebase(fields, edited, { ...before, ...now })
  expect(rebased.edited.form).toEqual({ ...before, ...expected })
  expect(rebased.contradicted).toEqual([])
})

it('a contradiction lasts until somebody chooses, however often the record is read', () => {
  const now = { ...before, name: '他们的' }
  const once = rebase(fields, { before, form: { ...before, name: '我的' }, sent: before }, now)
  expect([once.contradicted, rebase(fields, once.edited, now).contradicted]).toEqual([['name'], ['name']])
})
