// @vitest-environment jsdom
import type { ComponentProps } from 'react'
import { beforeEach, expect, it, vi } from 'vitest'
import { demoUser } from '../../core/demo/session'
import { setTeenMode } from '../../core/flags/teenMode'
import { laterAnswer, openTestPart } from '../../testing/openTestPart'
import { RememberThisSheet } from './RememberSheet'

const draft = vi.fn()
const create = vi.fn()
const onClose = vi.fn()

// A reset also drops results that were queued and not used, so no test inherits an answer from the
// one before.
beforeEach(() => vi.resetAllMocks())

const sheet = (props: Partial<ComponentProps<typeof RememberThisSheet>> = {}) => (
  <RememberThisSheet
    open
    conversationId="c1"
    messageId="m1"
    fallbackText="原话"
    onClose={onClose}
    {...props}
  />
)
/**
 * Only the two calls that the sheet makes are replaced.
 */
const open = (props?: Parameters<typeof sheet>[0]) =>
  openTestPart(sheet(props), { memories: { draft, create } })
const field = () => document.querySelector('textarea')
const alert = () => document.querySelector('[role="alert"]')?.textContent

it('sends a retry of the same text under the same key, and closes once it is stored', async () => {
  draft.mockResolvedValue({ draft: '叫我阿云', contentMax: 80 })
  // The first press fails and the second one stores.
  create.mockRejectedValueOnce(new Error('稍后再试')).mockResolvedValueOnce({})
  const { click } = await open()
  expect([field()?.value, field()?.maxLength]).toEqual(['叫我阿云', 80])
  await click('记住')
  expect([alert(), field()?.value]).toEqual(['稍后再试', '叫我阿云'])
  await click('记住')
  const [first, second] = create.mock.calls
  // Each call holds the content and the key, so a fresh key for the retry would fail here.
  expect(first).toEqual(second)
  expect(first?.[0]).toEqual({ content: '叫我阿云', sourceConversationId: 'c1', sourceMessageId: 'm1' })
  expect(onClose).toHaveBeenCalledOnce()
})

it('proposes the message itself where no draft comes, and ignores the draft of another message', async () => {
  const first = laterAnswer<object>()
  draft.mockReturnValueOnce(first.promise).mockRejectedValueOnce(new Error('起草失败'))
  // The draft is still pending, so the field must be locked.
  const { show, perform } = await open()
  expect(field()?.disabled).toBe(true)
  // The other message is shown before the first draft arrives; the late text must then change
  // nothing.
  await show(sheet({ messageId: 'm2' }))
  await perform(() => first.resolve({ draft: '旧的', contentMax: 80 }))
  expect([field()?.value, alert(), field()?.disabled]).toEqual(['原话', '起草失败', false])
})

it('stores nothing in teen mode', async () => {
  setTeenMode(demoUser.id, true)
  // Without a message the sheet would propose the fallback text, but the teen check comes first
  // and shows its refusal.
  const { click } = await open({ messageId: null })
  expect(alert()).toBe('青少年模式下不能开启记忆')
  // The refusal leaves the text empty, which disables the button, so this press must reach neither
  // call.
  await click('记住')
  expect([draft.mock.calls, create.mock.calls]).toEqual([[], []])
})
