// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { RoleCardDetail, RoleplayStatus } from '../../../core/api/types'
import { laterAnswer, openTestPart } from '../../../testing/openTestPart'
import { ChatPageContext, createChatPage } from '../../state/chatPage'
import { ChatContext } from '../../state/chatState'
import { conversation, fakeChat, model } from '../../testing/fakeChat'
import { StoryProvider } from './useStory'

it('replaces a model that is gone only when it is known what the tavern offers', async () => {
  const status = laterAnswer<RoleplayStatus>()
  const detail = async (id: string) => ({ id }) as RoleCardDetail
  const roleplay = { detail, status: () => status.promise }
  const pickModel = vi.fn()
  const chat = fakeChat(
    {
      conversation: conversation('c', { kind: 'roleplay', characterId: 'card' }),
      models: [model({ id: 'first' }), model({ id: 'second' }), model({ id: 'liked' })],
      activeModelId: 'gone',
    },
    { pickModel },
  )
  const { perform } = await openTestPart(
    <ChatContext value={chat}>
      <ChatPageContext value={createChatPage()}>
        <StoryProvider>{null}</StoryProvider>
      </ChatPageContext>
    </ChatContext>,
    { roleplay },
  )
  expect(pickModel).not.toHaveBeenCalled()

  const offer = { allowedModels: ['second', 'liked'], preferredModel: 'liked' }
  await perform(() => status.resolve({ enabled: true, tts: {}, ...offer } as RoleplayStatus))
  expect(pickModel).toHaveBeenCalledWith('liked')
})
