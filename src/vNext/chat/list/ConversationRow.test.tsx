// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Conversation } from '../../core/api/types'
import { ConversationRow } from './ConversationRow'
import type { RowActions } from './useConversationRows'

const conversation = { id: 'c1', title: '面', lastMessagePreview: '', updatedAt: '' } as Conversation
const actions = { open: vi.fn(), select: vi.fn() } as Partial<RowActions> as RowActions
const root = document.createElement('div')
let unmount = () => {}

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  vi.useFakeTimers()
  vi.clearAllMocks()
  document.body.append(root)
  const react = createRoot(root)
  unmount = () => act(() => react.unmount())
  act(() =>
    react.render(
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
    ),
  )
})
afterEach(() => {
  unmount()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const row = () => root.querySelector('.qc-conv-open')
const pointer = (type: string, x = 0) =>
  act(() => {
    row()?.dispatchEvent(new MouseEvent(type, { bubbles: true, clientX: x }))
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
