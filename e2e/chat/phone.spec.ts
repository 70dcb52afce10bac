import type { Locator, Page } from '@playwright/test'
import { answerEnded, expect, lastMessage, messages, openConversation, say, test, textBox } from './fixtures'

/** Puts a finger on an element; answers the way to lift it. */
async function holdDown(page: Page, element: Locator): Promise<() => Promise<unknown>> {
  const place = await element.boundingBox()
  if (!place) throw new Error('It is out of sight')
  const finger = await page.context().newCDPSession(page)
  const touchPoints = [{ x: place.x + 20, y: place.y + 10 }]
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  return () => finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

test.use({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })

test('a thumb opens a conversation from the drawer, asks, and holds the answer for its menu', async ({
  page,
}) => {
  await page.goto('/#/chat')
  await expect(messages(page).getByRole('article')).toHaveCount(3)
  await page.getByRole('button', { name: '会话列表' }).tap()
  const drawer = page.getByRole('dialog', { name: '会话' })
  await openConversation(page, '斜面受力分析图')
  await expect(drawer).toBeHidden()
  await say(page, '换成 45° 呢')
  await answerEnded(page)

  const lift = await holdDown(page, lastMessage(page).getByText('下午只安排一件事'))
  const menu = page.getByRole('dialog', { name: '消息操作' })
  await expect(menu).toBeVisible()
  await lift()
  await menu.getByRole('menuitem', { name: '引用' }).tap()
  await expect(menu).toBeHidden()
  await expect(textBox(page)).toHaveValue(/^> 如果只有一天/)
})

test('what the microphone explains at its first press stays when the thumb is lifted', async ({ page }) => {
  await page.goto('/#/chat')
  const microphone = page.getByRole('button', { name: '按住说话' })
  await microphone.tap({ trial: true })
  const lift = await holdDown(page, microphone)
  const explanation = page.getByRole('dialog', { name: '开启语音输入' })
  await expect(explanation).toBeVisible()
  await lift()
  await explanation.getByRole('button', { name: '知道了' }).tap()
  await expect(explanation).toBeHidden()
  expect(await page.evaluate(() => localStorage.getItem('qc.voice.micExplained'))).toBe('1')
})
