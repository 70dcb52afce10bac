import { expect, test } from 'vitest'
import { apiKey } from '../../../testing/records/apiKeys'
import {
  formOfKey,
  type KeyEditForm,
  type KeyForm,
  keyPatch,
  NEW_KEY_FORM,
  type NewKeyForm,
  newKeyFingerprint,
  newKeyInput,
  readKeyForm,
} from './keyForm'

const NOW = Date.parse('2026-09-15T10:00:00Z')

function fieldsOf(form: KeyForm) {
  const { fields } = readKeyForm(form, '')
  if (!fields) throw new Error('unreadable')
  return fields
}

test('a new key asks for nothing that goes without saying', () => {
  const plain = { ...NEW_KEY_FORM, name: ' ci ', rpm: ' ' }
  expect(newKeyInput(plain, fieldsOf(plain), NOW)).toEqual({
    name: 'ci',
    dailyLimitMicrounits: 50_000_000,
    expiresAt: '2026-12-14T10:00:00.000Z',
    count: 1,
  })
  const full: NewKeyForm = {
    ...plain,
    ...{
      dailyLimit: '',
      totalLimit: '0',
      expiry: 'never',
      groupId: 'g',
      models: ['m'],
      rpm: '9',
      ips: '::1',
    },
  }
  expect(newKeyInput(full, fieldsOf(full), NOW)).toEqual({
    ...{ name: 'ci', totalLimitMicrounits: 0, modelGroupId: 'g', allowedModels: ['m'] },
    ...{ rpmLimit: 9, allowedIps: ['::1'], count: 1 },
  })
})

test('figures written otherwise are the same wish, another count is not', () => {
  const mark = (vary: Partial<typeof NEW_KEY_FORM>) => {
    const form = { ...NEW_KEY_FORM, name: 'ci', ...vary }
    return newKeyFingerprint(form, fieldsOf(form))
  }
  expect(mark({ dailyLimit: '50.00', rpm: '', count: '01' })).toBe(mark({}))
  expect(mark({ count: '2' })).not.toBe(mark({}))
})

test('the first field that cannot be read is named', () => {
  const bad = { ...NEW_KEY_FORM, name: 'ci', totalLimit: '-1', count: '0', rpm: '0', ips: 'x' }
  expect(Object.keys(readKeyForm({ ...bad, name: ' ' }, 'missing').fault ?? {})).toEqual(['name'])
  expect(Object.keys(readKeyForm(bad, '').fault ?? {})).toEqual(['limits'])
  expect(Object.keys(readKeyForm({ ...bad, totalLimit: '' }, '').fault ?? {})).toEqual(['count'])
  const { fault } = readKeyForm({ ...bad, totalLimit: '', count: '1', rpm: '1' }, '')
  expect(fault).toEqual({ ips: { ok: false, invalid: ['x'] } })
})

test('an edited key says what is another than now, and leaves alone what it cannot know', () => {
  const group = { id: 'gone', name: 'gone', multiplierMicros: null, available: false }
  const key = apiKey({ name: 'ci', modelGroupId: 'gone', modelGroup: group, allowedIps: null })
  const form = formOfKey(key)
  const patchOf = (vary: Partial<KeyEditForm>, now = key, groupsVisible = false) =>
    keyPatch(now, { ...form, ...vary }, fieldsOf({ ...form, ...vary }), groupsVisible, NOW)
  // The form shows that the key follows the account as soon as its group is gone.
  expect(patchOf({}, key, true)).toEqual({ modelGroupId: null })
  expect(patchOf({ expiry: 'never' }, { ...key, expiresAt: '2026-10-01T00:00:00Z' })).toEqual({
    expiresAt: null,
  })
  expect(patchOf({}, { ...key, allowedIps: ['::1'] })).toEqual({ allowedIps: [] })
})
