import {
  expect,
  lastMessage,
  messages,
  openConversation,
  say,
  startNewChat,
  test,
  textBox,
  writeAnswers,
} from './fixtures'

const QUESTION = '帮我把这段写完：江水东去，'

test('a refused payment gives the question back, to be sent once there is money', async ({ page }) => {
  await page.goto('/#/chat?scenario=insufficient')
  await startNewChat(page)
  await say(page, QUESTION)
  await expect(page.getByText('可用余额不足，请先充值后再发送')).toBeVisible()
  await expect(textBox(page)).toHaveValue(QUESTION)
  await expect(messages(page).getByRole('article')).toHaveCount(0)

  await page.getByRole('link', { name: '去钱包充值' }).click()
  await expect(page).toHaveURL(/#\/wallet/)
  await page.goto('/#/chat')
  await expect(textBox(page)).toHaveValue(QUESTION)
  await textBox(page).press('Enter')
  await expect(lastMessage(page)).toContainText('临水的老城')
})

test('a reload before the answer has begun leaves the question in its place, to be sent again', async ({
  page,
}) => {
  const answers = await writeAnswers(page)
  await page.goto('/#/chat')
  await expect(messages(page).getByRole('article')).toHaveCount(3)
  await say(page, QUESTION)
  await answers.asked(1)
  const [first] = await answers.turns()
  await page.reload()
  await expect(messages(page)).toContainText(QUESTION)
  await expect(textBox(page)).toHaveValue('')
  await messages(page).getByRole('button', { name: '重试' }).click()
  await answers.asked(1)
  expect(await answers.turns()).toEqual([first])
})

test('every conversation keeps its own draft', async ({ page }) => {
  await page.goto('/#/chat')
  await expect(page.getByRole('heading', { name: '北海道五日亲子行程' })).toBeVisible()
  await textBox(page).fill('登别要不要订两晚')
  await openConversation(page, '斜面受力分析图')
  await expect(textBox(page)).toHaveValue('')
  await textBox(page).fill('换成 45° 呢')
  await startNewChat(page)
  await expect(textBox(page)).toHaveValue('')
  await openConversation(page, '北海道五日亲子行程')
  await expect(textBox(page)).toHaveValue('登别要不要订两晚')

  await page.reload()
  await expect(textBox(page)).toHaveValue('登别要不要订两晚')
  await openConversation(page, '斜面受力分析图')
  await expect(textBox(page)).toHaveValue('换成 45° 呢')
})
