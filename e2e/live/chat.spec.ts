import type { Page } from '@playwright/test'
import {
  answerEnded,
  lastMessage,
  messages,
  openConversation,
  say,
  startNewChat,
  textBox,
} from '../chat/fixtures'
import { answerSlowly, expect, expire, signIn, test } from './fixtures'

const QUESTION = '周末想去一座临水的老城'
const ANSWER_END = '我把它排成带车次和花费的行程。'

async function openNewChat(page: Page): Promise<void> {
  await page.goto('/#/chat')
  await signIn(page)
  await startNewChat(page)
}

test('a question is answered over the network, and the conversation is there after a reload', async ({
  page,
}) => {
  await openNewChat(page)
  await say(page, QUESTION)
  await expect(lastMessage(page)).toContainText(ANSWER_END)
  await answerEnded(page)

  await page.evaluate(() => localStorage.clear())
  await page.reload()
  await openConversation(page, QUESTION)
  await expect(messages(page).getByRole('article')).toHaveCount(2)
  await expect(lastMessage(page)).toContainText(ANSWER_END)
})

test('"stop" ends the answer here and on the server', async ({ page, baseURL }) => {
  await answerSlowly(page, baseURL, 0.2)
  await openNewChat(page)
  await say(page, QUESTION)
  await expect(lastMessage(page)).toContainText('如果只有一天')
  const cancelled = page.waitForResponse(/\/cancel$/)
  await page.getByRole('button', { name: '停止生成' }).click()
  expect((await cancelled).ok()).toBe(true)
  await expect(lastMessage(page)).toContainText('已停止')
  await answerEnded(page)
  await expect(lastMessage(page)).not.toContainText(ANSWER_END)
})

test('a sign-in that runs out in the middle of the chat costs no word', async ({ page }) => {
  await openNewChat(page)
  await expire(page, 'access')
  await say(page, QUESTION)
  await expect(lastMessage(page)).toContainText(ANSWER_END)
  await answerEnded(page)

  await textBox(page).fill('那住两晚呢？')
  await expire(page, 'session')
  await textBox(page).press('Enter')
  await expect(page.getByText('登录状态已过期')).toBeVisible()
  await signIn(page)
  await expect(page).toHaveURL(/#\/chat$/)
  await expect(textBox(page)).toHaveValue('')
  await messages(page).getByRole('button', { name: '重试' }).click()
  await expect(messages(page).getByRole('article')).toHaveCount(4)
  await expect(lastMessage(page)).toContainText(ANSWER_END)
})

test('a question sent without a connection waits for one, and is asked once', async ({ page, context }) => {
  await openNewChat(page)
  await context.setOffline(true)
  await say(page, QUESTION)
  const retry = messages(page).getByRole('button', { name: '重试' })
  await expect(retry).toBeVisible()
  await expect(messages(page)).toContainText(QUESTION)
  await context.setOffline(false)
  await retry.click()
  await expect(lastMessage(page)).toContainText(ANSWER_END)
  await answerEnded(page)
  await page.reload()
  await expect(messages(page).getByRole('article')).toHaveCount(2)
})

test('an answer whose page was left is there on the way back, asked and paid once', async ({
  page,
  baseURL,
}) => {
  await page.context().addCookies([{ name: 'qc_lasting', value: '1', url: baseURL ?? '' }])
  await answerSlowly(page, baseURL)
  const questions: string[] = []
  page.on('request', request => {
    if (request.url().endsWith('/chat/completions')) questions.push(request.url())
  })
  await openNewChat(page)
  await say(page, QUESTION)
  await expect(lastMessage(page)).toContainText('如果只有一天')
  await page.goto('/#/wallet')
  await expect(page.getByRole('heading', { name: '钱包' }).first()).toBeVisible()
  await page.goto('/#/chat')
  await expect(messages(page)).toContainText(QUESTION)
  await expect(textBox(page)).toHaveValue('')
  await page.reload()
  await expect(lastMessage(page)).toContainText(ANSWER_END)
  await answerEnded(page)
  await expect(textBox(page)).toHaveValue('')
  expect(questions).toHaveLength(1)
})

test('after a reload "stop" gives a question back of which the server kept nothing', async ({
  page,
  baseURL,
}) => {
  await answerSlowly(page, baseURL, 0.2)
  await openNewChat(page)
  await say(page, QUESTION)
  await expect(lastMessage(page)).toContainText('如果只有一天')
  await page.reload()
  const stop = page.getByRole('button', { name: '停止生成' })
  await expect(stop).toBeVisible()
  await expect(textBox(page)).toHaveValue('')
  await stop.click()
  await expect(textBox(page)).toHaveValue(QUESTION)
})
