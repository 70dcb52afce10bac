// @vitest-environment jsdom
import { afterEach, expect, it, vi } from 'vitest'
import type { RoleplayApi } from '../../../core/api/QichuanApi'
import type { ChatItem, RoleCardDetail, RoleplayStatus } from '../../../core/api/types'
import { forgetUserMemory } from '../../../core/userMemory'
import { laterAnswer, openTestPart } from '../../../testing/openTestPart'
import { ChatPageContext, createChatPage } from '../../state/chatPage'
import { ChatContext, type ChatController } from '../../state/chatState'
import { conversation, fakeChat, model } from '../../testing/fakeChat'
import { StoryProvider } from './useStory'

afterEach(forgetUserMemory)

async function openStory(chat: ChatController, roleplay: Partial<RoleplayApi>) {
  const page = createChatPage()
  const part = await openTestPart(
    <ChatContext value={chat}>
      <ChatPageContext value={page}>
        <StoryProvider>{null}</StoryProvider>
      </ChatPageContext>
    </ChatContext>,
    { roleplay },
  )
  return { ...part, shown: page.store.getState }
}

it('replaces a model that is gone only when it is known what there is and what the tavern offers', async () => {
  const status = laterAnswer<RoleplayStatus>()
  const detail = async (id: string) => ({ id }) as RoleCardDetail
  const roleplay = { detail, status: () => status.promise }
  const pickModel = vi.fn()
  const chat = fakeChat(
    {
      conversation: conversation('c', { kind: 'roleplay', characterId: 'card' }),
      models: [model({ id: 'first' }), model({ id: 'second' }), model({ id: 'liked' })],
      activeModelId: 'gone',
      conversationsLoad: 'loading',
    },
    { pickModel },
  )
  const { perform } = await openStory(chat, roleplay)
  expect(pickModel).not.toHaveBeenCalled()

  const offer = { allowedModels: ['second', 'liked'], preferredModel: 'liked' }
  await perform(() => status.resolve({ enabled: true, tts: {}, ...offer } as RoleplayStatus))
  expect(pickModel).not.toHaveBeenCalled()
  await perform(() => chat.store.setState({ conversationsLoad: 'ready' }))
  expect(pickModel).toHaveBeenCalledWith('liked')
})

const GREETING: ChatItem = { id: 'g', role: 'assistant', content: '坐吧', status: 'completed', createdAt: '' }

it.each([
  ['replaces the model of a new story that the price group lacks', [GREETING], [['second']]],
  [
    'leaves the choice to who has begun to play',
    [GREETING, { ...GREETING, id: 'q', role: 'user' } as const],
    [],
  ],
])('%s', async (_, items, picked) => {
  const pickModel = vi.fn()
  const [first, second] = [model({ id: 'first' }), model({ id: 'second' })]
  const group = { id: 'premium', name: '', multiplierMicros: 2_000_000, sortOrder: 1, isDefault: false }
  const chat = fakeChat(
    {
      conversation: conversation('c', { kind: 'roleplay', characterId: 'card' }),
      models: [first, second],
      groups: [{ ...group, description: null, models: [second] }],
      activeGroupId: 'premium',
      activeModelId: 'first',
      items,
    },
    { pickModel },
  )
  const { until, shown } = await openStory(chat, {
    detail: async (id: string) => ({ id }) as RoleCardDetail,
    status: async () => ({ enabled: true, tts: {} }) as RoleplayStatus,
  })
  await until(() => pickModel.mock.calls.length > 0 || shown().isModelBlocked)
  expect(pickModel.mock.calls).toEqual(picked)
})

it('says of no model that the tavern lacks it while the card that may allow it could not be loaded', async () => {
  const status = laterAnswer<RoleplayStatus>()
  const chat = fakeChat({
    conversation: conversation('c', { kind: 'roleplay', characterId: 'lost' }),
    models: [model({ id: 'first' }), model({ id: 'second' })],
    activeModelId: 'first',
  })
  const detail = () => Promise.reject(new Error('offline'))
  const { perform, shown } = await openStory(chat, { detail, status: () => status.promise })
  await perform(() => status.resolve({ enabled: true, tts: {}, allowedModels: ['second'] } as RoleplayStatus))
  expect(shown()).toMatchObject({ stage: 'tavern', isModelBlocked: false })
})
