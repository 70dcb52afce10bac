import { expect, test } from 'vitest'
import { createDemoState } from '../state/create'
import {
  assertContentAllowed,
  checkAllowedIps,
  checkKeyGroup,
  isMemoryDue,
  memoryMatchKey,
  normalizeMemoryText,
} from './checks'
import { keyGroupView } from './views'
import { purgeExpiredWorks } from './works'

const NOW = Date.parse('2026-09-15T10:00:00+08:00')

test('blocked content is named by its first place in the first text that holds it', () => {
  expect(() => assertContentAllowed(['', null, undefined, '一切正常'])).not.toThrow()
  expect(() => assertContentAllowed(['', '这里有违规和违规', '违规'])).toThrow(
    expect.objectContaining({
      code: 'PROMPT_BLOCKED',
      message: '内容未通过机审：第 4 字起「违规」（演示）。请修改对应位置后重试',
    }),
  )
})

test('a hidden group shows as available but cannot be chosen; an archived one shows its id', () => {
  const state = createDemoState(NOW)
  state.modelGroups = state.modelGroups.map(group => ({ ...group, visible: group.id !== 'premium' }))
  expect(checkKeyGroup(state, undefined)).toBeNull()
  expect(checkKeyGroup(state, 'standard')).toBe('standard')
  for (const id of ['premium', 'earlybird', 'missing']) {
    expect(() => checkKeyGroup(state, id)).toThrow(expect.objectContaining({ code: 'GROUP_NOT_FOUND' }))
  }
  expect(keyGroupView(state, 'premium')).toMatchObject({ name: '尊享', available: true })
  expect(keyGroupView(state, 'earlybird')).toEqual({
    id: 'earlybird',
    name: 'earlybird',
    multiplierMicros: null,
    available: false,
  })
})

test('unreadable addresses are reported before their number', () => {
  const valid = Array.from({ length: 21 }, (_, index) => `10.0.0.${index}`)
  const messageOf = (list: string[]) => {
    try {
      return checkAllowedIps(list)
    } catch (error) {
      return error
    }
  }
  expect(messageOf(valid.slice(1))).toBeUndefined()
  expect(messageOf(valid)).toMatchObject({ message: 'IP 白名单最多 20 条' })
  expect(messageOf([...valid, 'a', 'b'])).toMatchObject({ message: '这些 IP 无法识别：a、b' })
})

test('memories are measured after white space collapsed, and compared by their words', () => {
  expect(normalizeMemoryText(` ${'长'.repeat(119)} \n `)).toHaveLength(119)
  expect(() => normalizeMemoryText('长'.repeat(121))).toThrow(
    expect.objectContaining({ message: '一条记忆最长 120 字' }),
  )
  expect(() => normalizeMemoryText(' \n')).toThrow(expect.objectContaining({ message: '记忆内容不能为空' }))
  expect(memoryMatchKey('Likes  Tea, 不加糖。')).toBe(memoryMatchKey('likes tea不加糖'))
})

test('memories are due after eight answered messages of a chat that keeps them', () => {
  const state = createDemoState(NOW)
  const [conversation] = state.conversations
  const [message] = state.messages.get(conversation?.id ?? '') ?? []
  if (!conversation || !message) throw new Error('The demo begins with a conversation')
  const id = conversation.id
  state.messages.set(id, [...Array(8).fill(message), { ...message, status: 'failed' }])
  expect(isMemoryDue(state, id)).toBe(true)

  state.memoryCursors.set(id, 1)
  expect(isMemoryDue(state, id)).toBe(false)
  state.memoryCursors.clear()

  for (const change of [{ kind: 'roleplay' as const }, { memoryOff: true }]) {
    state.conversations = [{ ...conversation, ...change }]
    expect(isMemoryDue(state, id)).toBe(false)
  }
})

test('a work goes at the very moment it expires', () => {
  const state = createDemoState(NOW)
  const [image] = state.gallery
  if (!image) throw new Error('The demo begins with pictures')
  const expiring = (id: string, time: number) => ({ ...image, id, expiresAt: new Date(time).toISOString() })
  state.gallery = [expiring('gone', NOW), expiring('kept', NOW + 1), { ...image, id: 'odd', expiresAt: '?' }]
  purgeExpiredWorks(state, NOW)
  expect(state.gallery.map(({ id }) => id)).toEqual(['kept'])
})
