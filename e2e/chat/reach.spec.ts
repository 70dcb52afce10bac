import type { Locator, Page } from '@playwright/test'
import { controlsOf } from './controls'
import {
  answerEnded,
  conversationRow,
  expect,
  lastMessage,
  messages,
  startNewChat,
  test,
  textBox,
} from './fixtures'

/** Goes there as keyboard users do, or fails. */
async function tabTo(page: Page, target: Locator, key = 'Tab'): Promise<void> {
  for (let press = 0; press < 60; press++) {
    if (await target.evaluate(element => element === document.activeElement)) return
    await page.keyboard.press(key)
  }
  await expect(target).toBeFocused()
}

test('a keyboard alone asks, copies the answer and opens other conversations', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await page.goto('/#/chat')
  await expect(messages(page).getByRole('article')).toHaveCount(3)
  await tabTo(page, textBox(page))
  await page.keyboard.type('登别值得住两晚吗？')
  await page.keyboard.press('Enter')
  await answerEnded(page)
  await expect(textBox(page)).toBeFocused()

  await tabTo(page, lastMessage(page).getByRole('button', { name: '消息操作' }), 'Shift+Tab')
  await page.keyboard.press('Enter')
  await tabTo(page, lastMessage(page).getByRole('button', { name: '更多操作' }))
  await page.keyboard.press('Enter')
  const menu = page.getByRole('dialog', { name: '消息操作' })
  await tabTo(page, menu.getByRole('menuitem', { name: '复制' }))
  await page.keyboard.press('Enter')
  await expect(menu).toBeHidden()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('**上午先走路**')
  await expect(lastMessage(page).getByRole('button', { name: '更多操作' })).toBeFocused()

  await tabTo(page, conversationRow(page, '斜面受力分析图'))
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { name: '斜面受力分析图' })).toBeVisible()

  await tabTo(page, page.getByRole('button', { name: /^新对话/ }), 'Shift+Tab')
  await page.keyboard.press('Enter')
  await expect(textBox(page)).toBeFocused()
})

test('every control of the chat has a name and can be reached', async ({ page }) => {
  const check = async (place: string) => {
    const faults = (await controlsOf(page)).filter(({ name, isFocusable }) => !name || !isFocusable)
    expect.soft(faults, place).toEqual([])
  }
  const open = async (button: string | RegExp, title: string) => {
    await page.getByRole('button', { name: button }).click()
    const sheet = page.getByRole('dialog', { name: title })
    await expect(sheet).toBeVisible()
    await check(title)
    await page.keyboard.press('Escape')
    await expect(sheet).toBeHidden()
  }
  await page.goto('/#/chat')
  await expect(messages(page).getByRole('article')).toHaveCount(3)
  await check('a conversation')
  await open(/^当前模型/, '选择模型')
  await open('对话设置', '对话设置')
  await open(/^上下文用量/, '上下文')
  await open('快捷指令', '快捷指令')
  await open(/^搜索$/, '搜索消息')
  await startNewChat(page)
  await check('a new chat')

  await page.setViewportSize({ width: 390, height: 844 })
  await check('a new chat on a phone')
  await open('会话列表', '会话')
})

/** A model's description, which the backend sends and no text table knows. */
const SENT_IN_CHINESE = '性价比高，日常聊天首选'

test('who reads English finds no control in Chinese', async ({ page }) => {
  const check = async (place: string) => {
    const chinese = (await controlsOf(page)).filter(({ name }) =>
      /\p{Script=Han}/u.test(name.replace(SENT_IN_CHINESE, '')),
    )
    expect.soft(chinese, place).toEqual([])
  }
  await page.goto('/?lang=en#/chat')
  await page.getByRole('button', { name: /^New conversation/ }).click()
  // Without the list of conversations, whose titles are Chinese.
  await page.setViewportSize({ width: 390, height: 844 })
  await page.getByRole('textbox', { name: 'Message input' }).fill('Where does the river end?')
  await page.getByRole('textbox', { name: 'Message input' }).press('Enter')
  await expect(page.getByText('Answer complete')).toBeAttached()
  await check('a conversation')
  for (const button of [/^Current model/, 'Conversation settings', /^Context usage/]) {
    await page.getByRole('button', { name: button }).click()
    await expect(page.getByRole('dialog')).toBeVisible()
    await check(String(button))
    await page.keyboard.press('Escape')
    await expect(page.getByRole('dialog')).toBeHidden()
  }
})
