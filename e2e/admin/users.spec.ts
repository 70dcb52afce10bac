import { expect, type Locator, test } from '@playwright/test'
import { adminUsers } from '../../src/vNext/testing/records/people'
import { openDemo, paged } from '../demo'

test('staff arrange the table of users for themselves, and find it like that again', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await openDemo(page, '/admin/users')
  const row = page.getByRole('row').filter({ hasText: 'guest02@example.com' })
  const heading = (name: string) => page.getByRole('columnheader').filter({ hasText: name })
  const drag = async (from: Locator, to: Locator) => {
    const end = await to.boundingBox()
    await from.hover()
    await page.mouse.down()
    // Just before it.
    await page.mouse.move((end?.x ?? 0) + 4, (end?.y ?? 0) + 10, { steps: 5 })
    await page.mouse.up()
  }

  await drag(heading('可用余额'), heading('邮箱'))
  await drag(row.getByRole('button', { name: '停用' }), row.getByRole('button', { name: '重置密码' }))
  await expect(page.getByRole('dialog')).toBeHidden()
  const grip = page.getByRole('separator', { name: '调整「用户」列宽' })
  await grip.hover()
  await page.mouse.down()
  await page.mouse.move(0, 0, { steps: 5 })
  await page.mouse.up()

  await page.reload()
  await expect(row).toBeVisible()
  await expect(page.getByRole('columnheader')).toHaveText([
    ...['ID', '用户', '可用余额', '邮箱', '邀请人', '分组', '联网查询', '状态', '风险标记', '操作'],
  ])
  await expect(row.locator('.qc-row-acts > *')).toHaveText([
    ...['用量', '流水', '调账', '分组', '停用', '重置密码', '设为协管'],
  ])
  expect((await heading('用户').boundingBox())?.width).toBeCloseTo(96, 0)
  await grip.dblclick()
  expect((await heading('用户').boundingBox())?.width).toBeGreaterThan(120)

  const note = row.getByRole('textbox', { name: '内部备注' })
  await row.getByText('老客户').click()
  await note.fill('不要保存')
  await note.press('Escape')
  await expect(row.getByText('老客户')).toBeVisible()
  await row.getByText('老客户').click()
  await note.fill('电话联系')
  await page.getByRole('heading', { name: '用户与余额' }).click()
  await expect(page.getByText('已保存备注')).toBeVisible()
  await expect(row.getByText('电话联系')).toBeVisible()
})

test('whoever looks at the usage of a user comes back to the same row', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  const users = adminUsers(200).map((user, index) => ({ ...user, email: `nr${index}@example.com` }))
  await openDemo(page, '/admin/users', { answers: { admin: { users: paged(users) } } })
  const row = page.getByRole('row').filter({ hasText: 'nr55@example.com' })
  const more = page.getByRole('button', { name: '加载更多' })
  await more.click()
  await more.click()
  await expect(async () => {
    await page.getByRole('row').last().scrollIntoViewIfNeeded()
    await row.scrollIntoViewIfNeeded({ timeout: 500 })
  }).toPass()
  await row.getByRole('link', { name: '用量' }).click()
  await expect(page).toHaveURL(/#\/admin\/usage\?userId=/)
  await page.goBack()
  await expect(row).toBeInViewport()
})
