import { expect, signIn, test } from '../../live/fixtures'

test('whoever has looked at the other forms before signing in finds none of them on the way back', async ({
  page,
}) => {
  await page.goto('/#/leaderboard')
  await expect(page.getByRole('heading', { name: '模型榜单' })).toBeVisible()
  await page.goto('/#/usage')
  await page.getByRole('link', { name: '使用邀请码注册' }).click()
  await page.getByRole('link', { name: '直接登录' }).click()
  await signIn(page)
  await expect(page).toHaveURL(/#\/usage$/)
  await page.goBack()
  await expect(page).toHaveURL(/#\/leaderboard$/)
})

for (const elsewhere of ['忘记密码', '注销回执查询']) {
  test(`a sign-in in another tab is also there for whoever comes back from “${elsewhere}”`, async ({
    page,
    context,
  }) => {
    await page.goto('/#/usage')
    await page.getByRole('link', { name: elsewhere }).click()
    const otherTab = await context.newPage()
    await otherTab.goto('/#/wallet')
    await signIn(otherTab)
    await expect(otherTab).toHaveURL(/#\/wallet$/)
    await page.bringToFront()
    await page.getByRole('link', { name: '返回登录' }).first().click()
    await expect(page).toHaveURL(/#\/usage$/)
  })
}
