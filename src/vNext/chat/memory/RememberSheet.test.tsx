// @vitest-environment jsdom
import { act, type ComponentProps } from 'react'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../core/api/QichuanApi'
import { ApiContext, SessionContext, type SessionContextValue } from '../../core/contexts'
import { setTeenMode } from '../../core/flags/teenMode'
import { RememberThisSheet } from './RememberSheet'

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)

const draft = vi.fn()
const create = vi.fn()
const onClose = vi.fn()
const api = { memories: { draft, create } } as unknown as QichuanApi
const session = { user: { id: 'u1' } } as SessionContextValue

let root: Root

beforeEach(() => {
  vi.resetAllMocks()
  localStorage.clear()
  document.body.innerHTML = '<div class="qc-screen"></div>'
  root = createRoot(document.body.firstElementChild as Element)
})
afterEach(() => act(() => root.unmount()))

const show = (props: Partial<ComponentProps<typeof RememberThisSheet>> = {}) =>
  act(async () =>
    root.render(
      <ApiContext value={api}>
        <SessionContext value={session}>
          <RememberThisSheet
            open
            conversationId="c1"
            messageId="m1"
            fallbackText="原话"
            onClose={onClose}
            {...props}
          />
        </SessionContext>
      </ApiContext>,
    ),
  )
const field = () => document.querySelector('textarea')
const alert = () => document.querySelector('[role="alert"]')?.textContent
const pressSave = () =>
  act(async () =>
    [...document.querySelectorAll('button')].find(({ textContent }) => textContent === '记住')?.click(),
  )

it('sends a retry of the same text under the same key, and closes once it is stored', async () => {
  draft.mockResolvedValue({ draft: '叫我阿云', contentMax: 80 })
  create.mockRejectedValueOnce(new Error('稍后再试')).mockResolvedValueOnce({})
  await show()
  expect([field()?.value, field()?.maxLength]).toEqual(['叫我阿云', 80])
  await pressSave()
  expect([alert(), field()?.value]).toEqual(['稍后再试', '叫我阿云'])
  await pressSave()
  const [first, second] = create.mock.calls
  expect(first).toEqual(second)
  expect(first?.[0]).toEqual({ content: '叫我阿云', sourceConversationId: 'c1', sourceMessageId: 'm1' })
  expect(onClose).toHaveBeenCalledOnce()
})

it('proposes the message itself where no draft comes, and ignores the draft of another message', async () => {
  let answerFirst = (_: unknown) => {}
  draft.mockReturnValueOnce(new Promise(resolve => (answerFirst = resolve)))
  draft.mockRejectedValueOnce(new Error('起草失败'))
  await show()
  expect(field()?.disabled).toBe(true)
  await show({ messageId: 'm2' })
  await act(async () => answerFirst({ draft: '旧的', contentMax: 80 }))
  expect([field()?.value, alert(), field()?.disabled]).toEqual(['原话', '起草失败', false])
})

it('stores nothing in teen mode', async () => {
  setTeenMode('u1', true)
  await show({ messageId: null })
  expect(alert()).toBe('青少年模式下不能开启记忆')
  await pressSave()
  expect([draft.mock.calls, create.mock.calls]).toEqual([[], []])
})
