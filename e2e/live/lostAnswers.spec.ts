import type { Page } from '@playwright/test'
import { expect, signIn, test } from './fixtures'
import { loseNextAnswer } from './gateway'

interface Write {
  readonly what: string
  readonly page: string
  /** Fills in what is to be made. */
  readonly write: (page: Page) => Promise<void>
  /** The buttons that send it, and send it again. */
  readonly send: readonly string[]
  /** What stands in the list as often as it was made. */
  readonly made: string
}

const WRITES: readonly Write[] = [
  {
    what: 'an announcement',
    page: '/admin/announcements',
    write: async page => {
      await page.getByLabel('标题').fill('今晚维护')
      await page.getByLabel('公告内容').fill('零点起停机一小时。')
    },
    send: ['发布公告', '发布'],
    made: '今晚维护',
  },
  {
    what: 'an official preset',
    page: '/admin/presets',
    write: async page => {
      await page.getByRole('button', { name: '新建' }).click()
      await page.getByLabel('名字').fill('读诗')
      await page.getByLabel('场景指令').fill('陪我读一首诗。')
    },
    send: ['保存'],
    made: '读诗',
  },
  {
    what: 'a developer key',
    page: '/keys',
    write: async page => {
      await page.getByRole('button', { name: '创建', exact: true }).click()
      await page.getByLabel('名称', { exact: true }).fill('阳台浇水')
    },
    send: ['创建'],
    made: '阳台浇水',
  },
]

for (const { what, page: path, write, send, made } of WRITES) {
  test(`${what} whose answer was lost is there at once, and is not made twice`, async ({ page }) => {
    await page.goto(`/#${path}`)
    await signIn(page)
    await write(page)
    const lost = await loseNextAnswer(page)
    const press = async () => {
      for (const name of send) await page.getByRole('button', { name, exact: true }).last().click()
    }
    await press()
    await expect(page.getByText('可能已经生效')).toBeVisible()
    expect(lost).toHaveLength(1)
    const inList = page.getByRole('row', { name: made })
    await expect(inList).toHaveCount(1)
    await press()
    await expect(page.getByText('可能已经生效')).toBeHidden()
    await expect(inList).toHaveCount(1)
  })
}

test('two administrators who edit the same preset both find their changes', async ({ page, context }) => {
  await page.goto('/#/admin/presets')
  await signIn(page)
  await page.getByRole('button', { name: '编辑' }).first().click()
  const colleague = await context.newPage()
  await colleague.goto('/#/admin/presets')
  await colleague.getByRole('button', { name: '编辑' }).first().click()
  await colleague.getByLabel('一句话说明').fill('同事写的说明')
  await colleague.getByRole('button', { name: '保存', exact: true }).click()
  await expect(colleague.getByText('已保存')).toBeVisible()
  await page.getByLabel('名字').fill('我改的名字')
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await expect(page.getByText('已保存')).toBeVisible()
  const row = page.getByRole('row', { name: /我改的名字/ })
  await expect(row).toContainText('同事写的说明')
})
