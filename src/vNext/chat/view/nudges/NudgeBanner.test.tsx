// @vitest-environment jsdom
import { act } from 'react'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { forgetUserMemory } from '../../../core/userMemory'
import { openTestPart } from '../../../testing/openTestPart'
import { Composer } from '../../composer/Composer'
import { ComposerProvider } from '../../composer/ComposerProvider'
import { DEFAULT_CHAT_SETTINGS } from '../../rules/chatDefaults'
import { ChatPageContext, createChatPage } from '../../state/chatPage'
import { ChatContext } from '../../state/chatState'
import { conversation, fakeChat } from '../../testing/fakeChat'
import { NudgeBanner } from './NudgeBanner'

beforeEach(() => sessionStorage.clear())
afterEach(forgetUserMemory)

/**
 * The effort text quotes the word 默认, so this unbroken string matches only the label of the button
 * that puts the effort back, not the advice itself.
 */
const EFFORT = '调回默认'
const LONG_PASTE = '贴进来的内容很长'

it('says what a send gave reason to, while it is true, and no second thing before the next send', async () => {
  const effort = (reasoningEffort: 'high' | 'default') => ({
    settings: { ...DEFAULT_CHAT_SETTINGS, reasoningEffort },
  })
  const chat = fakeChat({ conversation: conversation('c'), ...effort('high') })
  const { text, type, press, click } = await openTestPart(
    <ChatContext value={chat}>
      <ChatPageContext value={createChatPage()}>
        <ComposerProvider>
          <NudgeBanner />
          <Composer />
        </ComposerProvider>
      </ChatPageContext>
    </ChatContext>,
  )
  const send = async (message: string) => {
    await type('textarea', message)
    await press('Enter')
  }
  for (const message of ['一', '二', '三', '四', '五']) await send(message)
  expect(text()).toContain(EFFORT)
  // The advice goes because it is no longer true, without a press and so without a mark. Setting
  // the effort high again makes it true, but no send has happened since, so it stays away.
  await act(async () => chat.store.setState(effort('default')))
  expect(text()).not.toContain(EFFORT)
  await act(async () => chat.store.setState(effort('high')))
  expect(text()).not.toContain(EFFORT)

  // The sixth send brings the effort advice back, and the press marks it and silences this count
  // of sends. That is why the first 7000 characters, though over the limit of 6000, say nothing
  // until another send has gone out.
  await send('六')
  await click('知道了')
  await type('textarea', '长'.repeat(7000))
  expect(text()).not.toContain(LONG_PASTE)
  await press('Enter')
  await type('textarea', '长'.repeat(7000))
  expect(text()).toContain(LONG_PASTE)
})
