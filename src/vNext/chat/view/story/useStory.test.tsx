// @vitest-environment jsdom
import { act } from 'react'
import { createRoot } from 'react-dom/client'
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../core/api/QichuanApi'
import { ApiContext } from '../../../core/contexts'
import { conversation, deferred, fakeChat, model } from '../../composer/testing'
import { ChatPageContext, createChatPage } from '../../state/chatPage'
import { ChatContext } from '../../state/chatState'
import { StoryProvider } from './useStory'

it('replaces a model that is gone only when it is known what the tavern offers', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true)
  const status = deferred<object>()
  const api = { roleplay: { detail: async (id: string) => ({ id }), status: () => status.promise } }
  const pickModel = vi.fn()
  const chat = fakeChat(
    {
      conversation: conversation('c', { kind: 'roleplay', characterId: 'card' }),
      models: [model({ id: 'first' }), model({ id: 'second' }), model({ id: 'liked' })],
      activeModelId: 'gone',
    },
    { pickModel },
  )
  const root = createRoot(document.createElement('div'))
  await act(async () =>
    root.render(
      <ApiContext value={api as unknown as QichuanApi}>
        <ChatContext value={chat}>
          <ChatPageContext value={createChatPage()}>
            <StoryProvider>{null}</StoryProvider>
          </ChatPageContext>
        </ChatContext>
      </ApiContext>,
    ),
  )
  expect(pickModel).not.toHaveBeenCalled()

  const offer = { allowedModels: ['second', 'liked'], preferredModel: 'liked' }
  await act(async () => status.resolve({ enabled: true, tts: {}, ...offer }))
  expect(pickModel).toHaveBeenCalledWith('liked')
  act(() => root.unmount())
})
