import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

test.use({ viewport: { width: 390, height: 844 } })

test('a series that lacks a refused shot says so', async ({ page }) => {
  await openDemo(page, '/videos', { as: 'user' })
  await page.getByRole('tab', { name: '视频工厂' }).click()
  await page.getByRole('button', { name: '示例 3' }).click()
  await page.getByRole('button', { name: '生成分镜' }).click()
  await page.getByRole('textbox', { name: '第 4 镜', exact: true }).fill('违规')
  await page.getByRole('button', { name: '连拍 4 镜' }).click()
  const series = page.getByRole('article').filter({ hasText: '镜完成' })
  await expect(series.getByRole('listitem').last()).toHaveText('第 4 镜未拍')
  await page.getByRole('radio', { name: '创作' }).click()
  await page.getByRole('button', { name: '删除这一镜' }).last().click()
  await page.getByRole('radio', { name: '任务' }).click()
  await expect(series).toContainText('/3 镜完成')
})

test('a story becomes a storyboard, outlasts a reload, and ends as one film', async ({ page }) => {
  await page.clock.install()
  await openDemo(page, '/videos', { as: 'user' })
  const factory = page.getByRole('tab', { name: '视频工厂' })
  const shots = page.getByRole('list', { name: '分镜列表' }).getByRole('listitem')
  const scene = page.getByRole('textbox', { name: '第 1 镜', exact: true })

  await factory.click()
  await page.getByRole('button', { name: '示例 3' }).click()
  await page.getByRole('radio', { name: '3', exact: true }).click()
  await page.getByRole('button', { name: '生成分镜' }).click()
  await expect(shots).toHaveCount(3)
  await scene.fill('雨夜，末班车亮着灯')
  await page.reload()
  await factory.click()
  await expect(scene).toHaveValue('雨夜，末班车亮着灯')

  // The demo has forgotten the series, as no other backend would.
  await page.getByRole('button', { name: '重新生成分镜（新建一部剧）' }).click()
  await page.getByRole('button', { name: '放弃分镜' }).click()
  await expect(scene).not.toHaveValue('雨夜，末班车亮着灯')
  await page.getByRole('button', { name: '连拍 4 镜' }).click()
  await expect(page.getByText('连拍已全部提交，可在任务页跟进')).toBeVisible()

  const series = page.getByRole('article').filter({ hasText: '镜完成' })
  await expect(async () => {
    await page.clock.fastForward(12_000)
    await expect(series).toContainText('4/4 镜完成', { timeout: 500 })
  }).toPass()
  await series.getByRole('button', { name: '合成成片' }).click()
  const film = page.getByRole('dialog')
  await film.getByRole('checkbox').check()
  await film.getByRole('button', { name: '合成成片' }).click()
  await expect(film).toBeHidden()
  await expect(async () => {
    await page.clock.fastForward(5_000)
    await expect(series).toContainText('已合成完整短片，见成片区', { timeout: 500 })
  }).toPass()
})
