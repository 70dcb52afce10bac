// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import type { ChatMessage, Conversation, Page, RoleplayStart } from '../../core/api/types'
import { demoUser } from '../../core/demo/session'
import { takeChatHandoff } from '../../core/flags/handoffs'
import { laterAnswer } from '../../testing/laterAnswer'
import { openTestPage } from '../../testing/openTestPage'
import { conversation } from '../../testing/records/conversations'
import { roleCard } from '../../testing/records/roleCards'
import { hallsOf, latestConversationByCharacter, ticketsOf } from './halls'
import { XuanxueHallPage } from './XuanxueHallPage'

const reading = (id: string, characterId: string, updatedAt = '2026-09-01T00:00:00Z') =>
  conversation({ id, kind: 'roleplay', characterId, updatedAt })

it('opens a hall with the first card of each kind, and keeps six of its readings at hand', () => {
  const cards = (['bazi', 'tarot', 'tarot', null] as const).map((divinationKind, n) =>
    roleCard({ id: `c${n}`, type: 'script', divinationKind }),
  )
  const halls = hallsOf(cards)
  expect(halls.map(({ meta, card }) => `${meta.kind} ${card.id}`)).toEqual(['tarot c1', 'bazi c0'])
  const readings = ['c2', 'c1', 'c0', 'c1', 'c1', 'c1', 'c1', 'c1'].map((card, n) => reading(`v${n}`, card))
  expect(ticketsOf(readings, halls).map(ticket => ticket.conversation.id)).toEqual([
    'v1',
    'v2',
    'v3',
    'v4',
    'v5',
    'v6',
  ])
  const latest = latestConversationByCharacter([
    reading('old', 'c1'),
    reading('new', 'c1', '2026-09-02T00:00:00Z'),
    reading('same', 'c1', '2026-09-02T00:00:00Z'),
  ])
  expect(latest.get('c1')?.id).toBe('new')
})

const MESSAGE = { role: 'assistant', content: '坐吧。' } as ChatMessage
const startConversation = vi.fn(async () => ({ conversation: { id: 'made' } }) as RoleplayStart)
beforeEach(() => {
  startConversation.mockClear()
  // Without motion nothing waits for the gate.
  vi.stubGlobal('matchMedia', () => ({ matches: true, addEventListener() {}, removeEventListener() {} }))
  return () => vi.unstubAllGlobals()
})

const RECENT: Page<Conversation> = { items: [reading('latest', 'rp-demo-21')], nextCursor: null }

async function openHall(messages: readonly ChatMessage[], list = async () => RECENT) {
  const page = await openTestPage(<XuanxueHallPage />, {
    prepare: ({ roleplay }) => void Object.assign(roleplay, { attestedAt: '2026-09-01T00:00:00Z' }),
    replace: {
      conversations: {
        list,
        messages: async () => ({ items: [...messages], nextCursor: null }),
      },
      roleplay: { startConversation },
    },
  })
  await page.until('塔罗')
  return page
}

it.each([
  ['goes back to a conversation in which nothing was asked', [MESSAGE], 'latest', 0],
  ['starts a new one after a question', [MESSAGE, { ...MESSAGE, role: 'user' } as ChatMessage], 'made', 1],
])('%s', async (_, messages, conversationId, starts) => {
  const page = await openHall(messages)
  await page.click('[data-world=xing]')
  await page.until(() => location.hash === '#/chat')
  expect(takeChatHandoff(demoUser.id)).toMatchObject({ conversation: { id: conversationId } })
  expect(startConversation).toHaveBeenCalledTimes(starts)
  expect(document.documentElement.dataset.world).toBe('xing')
})

it('waits for the readings when a door is pressed before they are there', async () => {
  const recent = laterAnswer<Page<Conversation>>()
  const page = await openHall([MESSAGE], () => recent.promise)
  await page.click('[data-world=xing]')
  await page.perform(() => recent.resolve(RECENT))
  await page.until(() => location.hash === '#/chat')
  expect(takeChatHandoff(demoUser.id)).toMatchObject({ conversation: { id: 'latest' } })
  expect(startConversation).not.toHaveBeenCalled()
})

it('asks for the readings once more when they could not be loaded', async () => {
  const list = vi.fn(async () => RECENT).mockRejectedValueOnce(new Error('no line'))
  const page = await openHall([MESSAGE], list)
  await page.click('[data-world=xing]')
  await page.until(() => location.hash === '#/chat')
  expect(startConversation).not.toHaveBeenCalled()
})

it('takes the gate away and opens the doors again after a failure', async () => {
  const page = await openHall([{ ...MESSAGE, role: 'user' } as ChatMessage])
  startConversation.mockRejectedValueOnce(new Error(''))
  await page.click('[data-world=xing]')
  await page.until('进不去这个馆，请重试')
  expect([page.has('.xx-door'), page.find('[data-world=zhu]')]).toEqual([
    false,
    expect.objectContaining({ disabled: false }),
  ])
})
