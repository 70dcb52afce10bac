// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { openTestPage } from '../../../testing/openTestPage'
import { AdminCheckinPage } from './AdminCheckinPage'

it('somebody else’s change is neither overwritten nor does it cost what was typed', async () => {
  const page = await openTestPage(<AdminCheckinPage />, { address: '/admin/checkin' })
  await page.until('签到策略')
  await page.api.admin.updateCheckinConfig({ expectedRevision: '1', perIpDailyCap: 9 })
  await page.type('每日赠送（元）', '0.08')
  await page.click('保存')
  await page.until('配置已被其他管理员修改，你的输入已保留')
  expect((await page.api.admin.checkinConfig()).dailyMicrounits).toBe(50_000)
  expect(page.find('保存')).toMatchObject({ disabled: true })

  await page.click('读取最新配置并保留修改')
  await page.until('已读取最新配置，请核对保留的修改后再保存')
  expect(page.text()).toContain('每日赠送（元）: 0.05')
  expect(page.find('同 IP 每日份数（0=不限）')).toMatchObject({ value: '9' })
  await page.click('保存')
  await page.until(() => page.toasts().includes('已保存，立即生效'))
  expect(await page.api.admin.checkinConfig()).toMatchObject({ dailyMicrounits: 80_000, perIpDailyCap: 9 })
  expect(page.text()).not.toContain('服务器当前配置')
})
