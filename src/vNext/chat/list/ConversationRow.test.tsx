// @vitest-environment jsdom
import { act } from 'react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Conversation } from '../../core/api/types'
import { find } from '../../testing/gestures'
import { openTestPart } from '../../testing/openTestPart'
import { ConversationRow } from './ConversationRow'
import type { RowActions } from './useConversationRows'

const conversation = { id: 'c1', title: '面', lastMessagePreview: '', updatedAt: '' } as Conversation
const actions = { open: vi.fn(), select: vi.fn() } as Partial<RowActions> as RowActions

beforeEach(async () => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  await openTestPart(
    <ConversationRow
      conversation={conversation}
      modelName={null}
      showsDemo
      isActive={false}
      isLive={false}
      isPicked={null}
      unfolded={null}
      isRenaming={false}
      isBusy={false}
      actions={actions}
    />,
  )
})
afterEach(() => vi.useRealTimers())

const pointer = (type: string, x = 0) =>
  act(() => {
    find('.qc-conv-open').dispatchEvent(new MouseEvent(type, { bubbles: true, clientX: x }))
  })

it('starts choosing at a long press and swallows the tap that ends it', () => {
  pointer('pointerdown')
  vi.advanceTimersByTime(500)
  pointer('pointerup')
  pointer('click')
  expect(actions.select).toHaveBeenCalledExactlyOnceWith('c1')
  expect(actions.open).not.toHaveBeenCalled()

  pointer('pointerdown')
  pointer('pointerup')
  pointer('click')
  expect(actions.open).toHaveBeenCalledExactlyOnceWith(conversation)
})

it('takes a finger that wanders for a scroll', () => {
  pointer('pointerdown')
  pointer('pointermove', 10)
  pointer('pointermove', 11)
  vi.advanceTimersByTime(600)
  expect(actions.select).not.toHaveBeenCalled()
})
