// @vitest-environment jsdom
import { it } from 'vitest'
import type { SearchHit } from '../../core/api/types'
import { openTestPart } from '../../testing/openTestPart'
import { ChatContext } from '../state/chatState'
import { fakeChat } from '../testing/fakeChat'
import { MessageSearchSheet } from './MessageSearchSheet'

it('shows what was found without its marks, unless they hold the words', async () => {
  const hits = [
    { messageId: 'a', snippet: '…步**，**先**装：\n```sh\nnpm i kiwi\n```' },
    { messageId: 'b', snippet: '见[文档](https://kiwi.cn)' },
  ] as SearchHit[]
  const page = await openTestPart(
    <ChatContext value={fakeChat()}>
      <MessageSearchSheet open onClose={() => {}} />
    </ChatContext>,
    { conversations: { search: async () => hits } },
  )
  await page.type('input', 'kiwi')
  await page.until('…步，先装： sh npm i kiwi')
  await page.until('见[文档](https://kiwi.cn)')
})
