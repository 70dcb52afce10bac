import { expect, test } from 'vitest'
import type { ChatItem } from '../../core/api/types'
import { computeContextStats } from './contextStats'

const item = (id: string, more: Partial<ChatItem> = {}): ChatItem => ({
  id,
  role: 'user',
  content: '四个汉字啊哈',
  status: 'completed',
  createdAt: '',
  ...more,
})
const items = [
  item('a'),
  item('b', { images: [{ dataUrl: '' }], files: [{ name: '', type: '', chars: 10 }] }),
  item('failed', { status: 'failed' }),
  item('stopped', { status: 'cancelled' }),
  item('empty', { status: 'streaming', content: '' }),
]
const folded = { contextFromMessageId: 'a', contextSummary: '摘要摘' }

test.each([
  ['everything that counts', null, 0, { messageCount: 3, count: 3, textTokens: 12, mediaTokens: 1104 }],
  ['the last ones within the limit', null, 1, { messageCount: 1, mediaTokens: 0 }],
  ['only what follows the summary', folded, 0, { messageCount: 2, count: 3, summaryTokens: 2, tokens: 1114 }],
  ['all while the folded message is unknown', { ...folded, contextFromMessageId: 'x' }, 0, { count: 4 }],
])('counts %s', (_what, compaction, limit, expected) => {
  expect(computeContextStats(items, compaction, limit, 'abcd')).toMatchObject({
    ...expected,
    personaTokens: 1,
  })
})
