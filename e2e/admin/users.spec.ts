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

test('of thousands of users only those around the view are in the page, each at its place', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  const users = adminUsers(2000).map((user, index) => ({ ...user, email: `nr${index}@example.com` }))
  await openDemo(page, '/admin/users', { answers: { admin: { users: { items: users, nextCursor: null } } } })
  const box = page.locator('.qc-table-wrap')
  const rowOf = (email: string) => page.getByRole('row').filter({ hasText: email })
  await expect(rowOf('nr0@example.com')).toBeInViewport()
  const partsAtFirst = await box.locator('tbody').count()

  for (let step = 0; step < 30; step++) {
    await box.evaluate(element => element.scrollBy(0, 500))
    // Rows have heights of their own: those on the way are to be drawn.
    await page.waitForTimeout(150)
  }
  const standing = () =>
    box.evaluate(element => {
      const { left, top } = element.getBoundingClientRect()
      const row = document.elementFromPoint(left + 200, top + 300)?.closest('tr')
      return { top: element.scrollTop, row: row?.textContent, at: row?.getBoundingClientRect().top }
    })
  const before = await standing()
  expect(before.row).toContain('@example.com')

  await box.evaluate(element => element.scrollTo(0, 0))
  await expect(rowOf('nr0@example.com')).toBeInViewport()
  await expect(box.locator('tbody')).toHaveCount(partsAtFirst)
  await box.evaluate((element, { top }) => element.scrollTo(0, top), before)
  await expect.poll(standing).toEqual(before)
})

test('a column of a long table that was narrowed finds its own width again', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 })
  await openDemo(page, '/admin/users', {
    answers: { admin: { users: { items: adminUsers(100), nextCursor: null } } },
  })
  const heading = page.getByRole('columnheader', { name: '用户' })
  const widthNow = async () => Math.round((await heading.boundingBox())?.width ?? 0)
  const width = await widthNow()
  const grip = page.getByRole('separator', { name: '调整「用户」列宽' })
  await grip.hover()
  await page.mouse.down()
  await page.mouse.move(0, 0, { steps: 5 })
  await page.mouse.up()
  await expect.poll(widthNow).toBe(96)
  // The rows are cut to the new widths one after another.
  await expect(page.locator('tbody.is-cut').nth(5)).toBeAttached()
  await grip.dblclick()
  await expect.poll(widthNow).toBe(width)
})

test('a phone comes back to the same card, deep in a long list', async ({ page }) => {
  await page.setViewportSize({ width: 390, height: 844 })
  const users = adminUsers(300).map((user, index) => ({ ...user, email: `nr${index}@example.com` }))
  await openDemo(page, '/admin/users', { answers: { admin: { users: { items: users, nextCursor: null } } } })
  await expect(page.getByText('nr0@example.com')).toBeVisible()
  for (let step = 0; step < 25; step++) {
    await page.getByRole('main').evaluate(element => element.scrollBy(0, 700))
    // Cards have heights of their own: those on the way are to be drawn.
    await page.waitForTimeout(100)
  }
  const standing = () =>
    page.evaluate(() => {
      const card = document.elementFromPoint(195, 400)?.closest('.qc-admin-card')
      return { text: card?.textContent, top: card?.getBoundingClientRect().top ?? 0 }
    })
  const before = await standing()
  expect(before.text).toContain('@example.com')

  await page.evaluate(() => {
    location.hash = '#/admin/usage'
  })
  await expect(page.getByRole('heading', { name: '使用明细' })).toBeVisible()
  await page.goBack()
  await expect(async () => {
    const { text, top } = await standing()
    expect(text).toBe(before.text)
    expect(Math.abs(top - before.top)).toBeLessThan(3)
  }).toPass()
})
