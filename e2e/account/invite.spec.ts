import { readFile } from 'node:fs/promises'
import { expect, test } from '@playwright/test'
import { openDemo } from '../demo'

test('the saved invitation card carries the code that the sheet shows', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await openDemo(page, '/me', { as: 'user' })
  await page.getByRole('button', { name: '邀请朋友' }).click()
  const sheet = page.getByRole('dialog', { name: '邀请朋友' })
  const shown = await sheet.getByRole('img', { name: '我的邀请二维码' }).locator('path').getAttribute('d')

  const download = page.waitForEvent('download')
  await sheet.getByRole('button', { name: '保存二维码' }).dblclick()
  const card = await download
  expect(card.suggestedFilename()).toBe('栖川邀请码-QC-PLUM-8391.png')
  const picture = (await readFile(await card.path())).toString('base64')
  expect(await page.evaluate(readCard, picture)).toEqual({ width: 720, height: 928, code: shown })

  await sheet.getByRole('button', { name: '复制邀请信息' }).click()
  await expect(page.getByText('已复制邀请信息')).toBeVisible()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('/start?invite=QC-PLUM-8391')
})

/** Reads the modules where they must stand, each at its middle, and writes them as the sheet's path. */
async function readCard(base64: string) {
  const [left, top, moduleSize, modules] = [175, 310, 10, 37]
  const image = new Image()
  image.src = `data:image/png;base64,${base64}`
  await image.decode()
  const canvas = Object.assign(document.createElement('canvas'), { width: image.width, height: image.height })
  const context = canvas.getContext('2d')
  context?.drawImage(image, 0, 0)
  let code = ''
  for (let y = 0; y < modules; y += 1) {
    let run = 0
    for (let x = 0; x <= modules; x += 1) {
      const place = [left + (x + 0.5) * moduleSize, top + (y + 0.5) * moduleSize] as const
      if (context?.getImageData(...place, 1, 1).data[0] === 0) run += 1
      else if (run > 0) {
        code += `M${x - run} ${y}h${run}v1h-${run}z`
        run = 0
      }
    }
  }
  return { width: image.width, height: image.height, code }
}
