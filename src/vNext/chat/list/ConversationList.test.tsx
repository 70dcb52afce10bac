// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { openTestPart } from '../../testing/openTestPart'
import { ChatContext, type ChatState } from '../state/chatState'
import { conversation, fakeChat } from '../testing/fakeChat'
import { ConversationList } from './ConversationList'

const open = (state: Partial<ChatState>) =>
  openTestPart(
    <ChatContext value={fakeChat(state)}>
      <ConversationList variant="pane" workbench hideModules onSwitch={() => {}} onNewChat={() => {}} />
    </ChatContext>,
  )

it('says that there are no conversations only when that is known', async () => {
  const texts = []
  for (const conversationsLoad of ['loading', 'failed', 'ready'] as const) {
    const { text, close } = await open({ conversationsLoad })
    texts.push(text().includes('还没有会话'))
    await close()
  }
  expect(texts).toEqual([false, false, true])
})

it('closes on Escape what was opened from a row', async () => {
  const { click, press, has, find } = await open({ conversations: [conversation('面')] })
  await click('面 的更多操作')
  await press('Escape')
  expect(has('重命名')).toBe(false)

  await click('面 的更多操作')
  await click('重命名')
  await press('Escape')
  expect(has('会话名称')).toBe(false)
  expect(document.activeElement).toBe(find('面 的更多操作'))
})
