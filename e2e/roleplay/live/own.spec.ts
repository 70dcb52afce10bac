import { expect, expire, signIn, test } from '../../live/fixtures'

test('a character that was being written when the session ended is there after the next sign-in', async ({
  page,
}) => {
  await page.goto('/#/roles')
  await signIn(page)
  await page.getByRole('tab', { name: '角色空间' }).click()
  await page.getByRole('button', { name: '创建我的角色' }).click()
  await page.getByRole('checkbox', { name: '我已满 18 周岁' }).check()
  await page.getByRole('button', { name: '确认进入' }).click()
  await page.getByLabel('名字').fill('阿宁')
  await page.getByLabel('人设正文').fill('她守着一盏灯')
  await page.getByLabel('开场白').fill('你来了。')
  const save = page.getByRole('button', { name: '保存（先过机审）' })
  await expire(page, 'session')
  await save.click()

  await expect(page).toHaveURL(/#\/login/)
  await signIn(page)
  await expect(page.getByLabel('人设正文')).toHaveValue('她守着一盏灯')
  await save.click()
  await page.getByRole('tab', { name: '我的角色' }).click()
  await expect(page.getByRole('button', { name: '阿宁' })).toBeVisible()
})
