// @vitest-environment jsdom
import { it } from 'vitest'
import type { SearchHit } from '../../core/api/types'
import { openTestPart } from '../../testing/openTestPart'
import { ChatContext } from '../state/chatState'
import { fakeChat } from '../testing/fakeChat'
import { MessageSearchSheet } from './MessageSearchSheet'

it('shows what was found without its marks, also in code', async () => {
  const hit = { messageId: 'm', snippet: '**先**装：\n```sh\nnpm i kiwi\n```' } as SearchHit
  const page = await openTestPart(
    <ChatContext value={fakeChat()}>
      <MessageSearchSheet open onClose={() => {}} />
    </ChatContext>,
    { conversations: { search: async () => [hit] } },
  )
  await page.type('input', 'kiwi')
  await page.until('先装： sh npm i kiwi')
})
