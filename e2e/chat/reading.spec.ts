import { expect, type Page, test } from '@playwright/test'
import type { ChatMessage } from '../../src/vNext/core/api/types'
import { openDemo } from '../demo'
import { openConversation, startNewChat } from './fixtures'

const talk = Array.from(
  { length: 60 },
  (_, number): ChatMessage => ({
    id: `m${number}`,
    conversationId: 'talk',
    role: number % 2 ? 'assistant' : 'user',
    content: `第 ${number} 句。${'河水慢慢流过。'.repeat(40)}`,
    status: 'completed',
    model: null,
    requestId: null,
    usage: null,
    createdAt: '2026-07-01T08:00:00Z',
  }),
)

const openTalk = (page: Page) =>
  openDemo(page, '/chat', { answers: { conversations: { messages: { items: talk, nextCursor: null } } } })

test('whoever reads far up finds the line again after a visit to another page, and after a reload', async ({
  page,
}) => {
  await openTalk(page)
  const line = page.getByText('第 8 句')
  const placeOfLine = async () => Math.round((await line.boundingBox())?.y ?? 0)
  await expect(page.getByText('第 59 句')).toBeInViewport()
  // Further up than the device's copy reaches.
  await line.scrollIntoViewIfNeeded()
  await expect(page.getByRole('button', { name: '回到底部' })).toBeInViewport()
  const before = await placeOfLine()

  await page.goto('/?role=admin#/wallet')
  await expect(line).toBeHidden()
  // The second time before the line is found again.
  const reloadTwice = () => page.reload().then(() => page.reload())
  for (const comeBack of [() => page.goBack(), () => page.reload(), reloadTwice]) {
    await comeBack()
    await expect(line).toBeInViewport()
    expect(Math.abs((await placeOfLine()) - before)).toBeLessThanOrEqual(1)
  }
})

test('a conversation that is opened from a new chat begins at its end, whatever was read there before', async ({
  page,
}) => {
  await openTalk(page)
  const end = page.getByText('第 59 句')
  await expect(end).toBeInViewport()
  const title = await page.getByRole('heading', { level: 1 }).innerText()
  await page.getByText('第 8 句').scrollIntoViewIfNeeded()
  await expect(page.getByRole('button', { name: '回到底部' })).toBeInViewport()
  await page.goto('/?role=admin#/wallet')
  await page.goto('/?role=admin#/chat')
  await expect(end).toBeInViewport()
  await startNewChat(page)
  await page.goBack()
  await expect(end).toBeHidden()
  await page.goBack()
  await openConversation(page, title)
  await expect(end).toBeInViewport()
})
