import type { Memory } from '../../../core/api/types'
import type { MemorySlice } from '../types'
import { officialPresets } from './presets'

export const demoMemories: readonly Memory[] = [
  {
    id: 'mem-demo-1',
    content: '叫我阿舟，在一家小工作室做产品设计',
    source: 'manual',
    sourceConversationId: null,
    createdAt: '2026-09-06T02:00:00.000Z',
    updatedAt: '2026-09-06T02:00:00.000Z',
  },
  {
    id: 'mem-demo-2',
    content: '回答用简体中文，代码示例用 Python',
    source: 'auto',
    sourceConversationId: 'conv-demo-1',
    createdAt: '2026-09-06T03:00:00.000Z',
    updatedAt: '2026-09-06T03:00:00.000Z',
  },
]

export const memorySeeds = (): MemorySlice => ({
  memories: [...demoMemories],
  memorySettings: { enabled: true, auto: true },
  memoryCursors: new Map(),
  presets: [...officialPresets],
})
