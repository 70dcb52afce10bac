import { describe, expect, it } from 'vitest'
import {
  backgroundDecision,
  bindSlot,
  classifyOrigin,
  composerKey,
  createSlotMap,
  unbindSlot,
} from './composerSlots'
import { appendDocsCapped, appendLineToDraft, appendToDraft, type ComposerDoc } from './composerState'

describe('where a composer belongs', () => {
  it('keeps a slot and its conversation one to one', () => {
    const map = createSlotMap()
    expect(composerKey(map, 'a', '__new__#1')).toBe('a')
    expect(bindSlot(map, 'a', '__new__#1')).toBe(true)
    expect(bindSlot(map, 'b', '__new__#1')).toBe(false)
    expect(bindSlot(map, 'a', '__new__#2')).toBe(false)
    expect(composerKey(map, 'a', '__new__#2')).toBe('__new__#1')
    expect(unbindSlot(map, 'a')).toBe(true)
    expect(unbindSlot(map, 'a')).toBe(false)
  })

  const here = { key: '__new__#1', userId: 'u', generation: 1 }
  it.each([
    [here, 'current', 'apply'],
    [{ ...here, key: 'b' }, 'stash', 'drop'],
    [{ ...here, generation: 2 }, 'discard', 'drop'],
    [{ ...here, userId: null }, 'discard', 'drop'],
  ])('sorts late results: now in %o', (current, place, action) => {
    expect(classifyOrigin(here, current)).toBe(place)
    expect(backgroundDecision(here, current, createSlotMap()).action).toBe(action)
  })
})

it('joins texts without gaps', () => {
  expect(appendToDraft('  ', '你好')).toBe('你好')
  expect(appendToDraft('先说 \n', '你好')).toBe('先说 你好')
  expect(appendLineToDraft('先说\n\n', '> 引用')).toBe('先说\n> 引用')
})

it('takes the documents that fit', () => {
  const doc = (chars: number) => ({ id: `${chars}`, text: 'x'.repeat(chars) }) as ComposerDoc
  const list = [doc(5)]
  expect(appendDocsCapped(list, [doc(6), doc(4)], 5, 10).map(({ id }) => id)).toEqual(['5', '4'])
  expect(appendDocsCapped(list, [doc(6)], 5, 10)).toBe(list)
})
