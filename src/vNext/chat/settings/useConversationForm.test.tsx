// @vitest-environment jsdom
import { act } from 'react'
import { expect, it, vi } from 'vitest'
import { openTestPart } from '../../testing/openTestPart'
import { ComposerProvider } from '../composer/ComposerProvider'
import { ChatContext, type ChatController } from '../state/chatState'
import { conversation, fakeChat } from '../testing/fakeChat'
import { ChatSettingsSheet } from './ChatSettingsSheet'

const sheet = (chat: ChatController, open: boolean) => (
  <ChatContext value={chat}>
    <ComposerProvider>
      <ChatSettingsSheet open={open} onClose={() => {}} />
    </ComposerProvider>
  </ChatContext>
)

it('stores what was typed with its own conversation when another one opens at once', async () => {
  const updateSettings = vi.fn(async () => true)
  const chat = fakeChat({ conversation: conversation('a', { systemPrompt: '' }) }, { updateSettings })
  const { type } = await openTestPart(sheet(chat, true))
  await type('textarea', '你是老师')
  act(() => chat.store.setState({ conversation: conversation('b', { systemPrompt: '你是老师' }) }))
  expect(updateSettings).toHaveBeenCalledExactlyOnceWith(
    { systemPrompt: '你是老师' },
    expect.objectContaining({ id: 'a' }),
  )
})

it('keeps a text that could not be stored for the next opening, and tries again', async () => {
  const updateSettings = vi.fn(async () => true).mockResolvedValueOnce(false)
  const chat = fakeChat({ conversation: conversation('c', { systemPrompt: '' }) }, { updateSettings })
  const { type, show, until, has } = await openTestPart(sheet(chat, true))
  await type('textarea', '写了很久的设定')
  await show(sheet(chat, false))
  await until(() => !has('textarea'))
  await show(sheet(chat, true))
  expect(document.querySelector('textarea')?.value).toBe('写了很久的设定')
  await show(sheet(chat, false))
  expect(updateSettings).toHaveBeenCalledTimes(2)
})
