import { expect, it } from 'vitest'
import type { ChatItem, UsageRecord } from '../../core/api/types'
import { createApiError } from '../../core/errors'
import { DEFAULT_MESSAGE_META } from '../../shell/kit/theme/appearancePrefs'
import { answerMarkdown, answerMeta, answerNotes, errorOffer, hasBubble } from './messageRules'

const answer = (more: Partial<ChatItem> = {}): ChatItem => ({
  id: 'a',
  role: 'assistant',
  content: '四个字吧',
  status: 'completed',
  createdAt: 'not a date',
  ...more,
})

it.each([
  ['a hint and a history', true, true, true, { compact: true, retry: '直接重试', note: /^压缩会把/ }],
  ['a hint without a history', true, true, false, { compact: false, retry: '重试', note: /还没有可压缩/ }],
  ['no hint', true, false, true, { compact: false, retry: '重试', note: null }],
  ['no use in trying again', false, true, false, { compact: false, retry: null, note: /还没有可压缩/ }],
  ['no use, with a history', false, true, true, { compact: false, retry: null, note: null }],
])('a failure with %s', (_, retryable, compactHint, canCompact, expected) => {
  const error = createApiError({ code: 'X', message: 'x', retryable, compactHint })
  const { note, ...offer } = errorOffer(error, canCompact)
  expect(offer).toEqual({ compact: expected.compact, retry: expected.retry })
  if (expected.note) expect(note).toMatch(expected.note)
  else expect(note).toBeNull()
})

it('notes what a finished answer lacks', () => {
  expect(answerNotes(answer({ searchStatus: 'error', finishReason: 'length' }))).toHaveLength(2)
  expect(answerNotes(answer({ searchStatus: 'none' }))).toEqual([])
  expect(answerNotes(answer({ searchStatus: 'error', status: 'failed' }))).toEqual([])
})

it('lists the figures that the user wants to see, in their order', () => {
  const usage = { inputTokens: 1812, outputTokens: 20, costMicrounits: 16_338 } as UsageRecord
  const all = { ...DEFAULT_MESSAGE_META, showTokens: true, showCost: true }
  const item = answer({ usage, firstTokenMs: 1249 })
  expect(answerMeta(item, 'M', all)).toEqual([
    'M',
    '4 字',
    '1,812 输入 / 20 输出 tokens',
    '¥0.016338',
    '首字 1.2s',
    'not a date',
  ])
  expect(answerMeta(answer({ content: '' }), '', DEFAULT_MESSAGE_META)).toEqual(['not a date'])
})

it('hides the empty bubble of what has failed or was stopped', () => {
  expect(hasBubble(answer({ status: 'failed', content: ' ' }))).toBe(false)
  expect(hasBubble(answer({ status: 'cancelled', content: '' }))).toBe(false)
  expect(hasBubble(answer({ status: 'failed', content: '', images: [{ dataUrl: 'x' }] }))).toBe(true)
  expect(hasBubble(answer({ status: 'streaming', content: '' }))).toBe(true)
})

it('cuts what is shown elsewhere, the options only once the answer is whole', () => {
  const content = '门开了，你打算怎么做？\n\n1. 进去\n2. 离开\n\n```stateboard\n{"体力":1}\n```'
  const cuts = { board: true, options: true }
  expect(answerMarkdown({ content, isStreaming: false, sources: [] }, cuts)).toBe('门开了，你打算怎么做？')
  expect(answerMarkdown({ content, isStreaming: true, sources: [] }, cuts)).toMatch(/2\. 离开$/)
})

it('shows no piece of the board, wherever the answer was stopped', () => {
  const story = '看：\n1. 先\n   ```\n   甲\n```'
  const content = `${story}\n\n\`\`\`stateboard\n{"体力":1}\n\`\`\``
  for (let end = story.length; end <= content.length; end++) {
    const stopped = { content: content.slice(0, end), isStreaming: false, sources: [] }
    expect(answerMarkdown(stopped, { board: true, options: false })).toBe(story)
  }
})
