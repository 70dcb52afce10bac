import { answerEnded, expect, lastMessage, messages, say, startNewChat, test } from './fixtures'

test('a question is edited, answered anew and deleted in two steps', async ({ page }) => {
  await page.goto('/#/chat')
  await startNewChat(page)
  await say(page, '推荐一座古镇')
  await answerEnded(page)
  const [question, answer] = [messages(page).getByRole('article').first(), lastMessage(page)]

  await question.getByText('推荐一座古镇').click()
  await question.getByRole('button', { name: '编辑', exact: true }).click()
  const editor = page.getByRole('dialog', { name: '编辑消息' })
  await editor.getByRole('textbox', { name: '消息内容' }).fill('推荐一座江南古镇')
  await editor.getByRole('button', { name: '保存' }).click()
  await expect(editor).toBeHidden()
  await expect(question).toContainText('推荐一座江南古镇')

  await answer.getByText('如果只有一天').click()
  await answer.getByRole('button', { name: '在下方重新回答' }).click()
  await expect(messages(page).getByRole('article')).toHaveCount(3)
  await answerEnded(page)
  await expect(lastMessage(page)).toContainText('另一版演示回答')

  await lastMessage(page).getByText('另一版演示回答').click()
  await lastMessage(page).getByRole('button', { name: '更多操作' }).click()
  const menu = page.getByRole('dialog', { name: '消息操作' })
  await menu.getByRole('menuitem', { name: '删除' }).click()
  await expect(messages(page).getByRole('article')).toHaveCount(3)
  await menu.getByRole('menuitem', { name: /确认/ }).click()
  await expect(messages(page).getByRole('article')).toHaveCount(2)
  await expect(lastMessage(page)).toContainText('如果只有一天')
})

test('a search in all conversations leads to the message itself', async ({ page }) => {
  await page.goto('/#/chat')
  await startNewChat(page)
  await page.getByRole('button', { name: '搜索', exact: true }).click()
  const search = page.getByRole('dialog', { name: '搜索消息' })
  await search.getByRole('textbox', { name: '搜索消息' }).fill('木块静止')
  await search.getByRole('list', { name: '搜索结果' }).getByRole('button', { name: /^问/ }).click()
  await expect(search).toBeHidden()
  await expect(page.getByRole('heading', { name: '斜面受力分析图' })).toBeVisible()
  await expect(messages(page).getByText('能画一张受力图吗')).toBeInViewport()
})

test('another model answers from now on, at the price that the picker shows', async ({ page }) => {
  await page.goto('/#/chat')
  await startNewChat(page)
  await page.getByRole('button', { name: '当前模型 GPT-5.6 Turbo，点按切换' }).click()
  const picker = page.getByRole('dialog', { name: '选择模型' })
  await picker.getByRole('textbox', { name: '搜索模型' }).fill('deep')
  const row = picker.getByRole('button', { name: /^DeepSeek V3\.2/ })
  await expect(row).toContainText('¥1 ≈ 写 2.3 万字')
  await row.click()
  await expect(picker).toBeHidden()
  await expect(page.getByRole('button', { name: '当前模型 DeepSeek V3.2，点按切换' })).toBeVisible()

  await say(page, '你是谁？')
  await answerEnded(page)
  await expect(lastMessage(page)).toContainText('DeepSeek V3.2')
})
