// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { createNetworkError } from '../../../core/errors'
import { openTestPage } from '../../../testing/openTestPage'
import { AdminCheckinPage } from './AdminCheckinPage'

async function open() {
  const page = await openTestPage(<AdminCheckinPage />, { address: '/admin/checkin' })
  await page.until('签到策略')
  const { updateCheckinConfig } = page.api.admin
  return { page, updateCheckinConfig }
}

it('a colleague who saves between reading and writing is neither overwritten nor costs what was typed', async () => {
  const { page, updateCheckinConfig } = await open()
  const colleague = { expectedRevision: '1', perIpDailyCap: 9 }
  page.replace({
    admin: {
      async updateCheckinConfig(input) {
        if (input.expectedRevision === '1') await updateCheckinConfig(colleague)
        return updateCheckinConfig(input)
      },
    },
  })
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

it('one’s own save that is carried out late and unanswered is no colleague’s', async () => {
  const { page, updateCheckinConfig } = await open()
  let attempts = 0
  page.replace({
    admin: {
      async updateCheckinConfig(input) {
        attempts += 1
        if (attempts === 1) throw createNetworkError()
        await updateCheckinConfig(input)
        return updateCheckinConfig(input)
      },
    },
  })
  await page.type('每日赠送（元）', '0.08')
  await page.click('保存')
  await page.click('保存')
  await page.until(() => page.toasts().includes('已保存，立即生效'))
  expect(page.text()).not.toContain('其他管理员')
})
