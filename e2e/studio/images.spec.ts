import { expect, type Locator, test } from '@playwright/test'
import { demoUser } from '../../src/vNext/core/demo/session'
import { galleryImage } from '../../src/vNext/testing/records/works'
import { openDemo } from '../demo'

const WORKS = 500

/** The colour of a picture at a place given in parts of its width and height. */
const colourAt = (picture: Locator, x: number, y: number) =>
  picture.evaluate(
    async (image: HTMLImageElement, [x, y]) => {
      await image.decode()
      const canvas = document.createElement('canvas')
      canvas.width = image.naturalWidth
      canvas.height = image.naturalHeight
      const pen = canvas.getContext('2d')
      pen?.drawImage(image, 0, 0)
      return [...(pen?.getImageData(x * canvas.width, y * canvas.height, 1, 1).data ?? [])].slice(0, 3)
    },
    [x, y] as const,
  )

const distance = (a: readonly number[], b: readonly number[]) =>
  Math.max(...a.map((value, index) => Math.abs(value - (b[index] ?? 0))))

test('a painted region is changed, and nothing beside it; the result is there after a reload', async ({
  page,
}) => {
  await openDemo(page, '/images')
  await page.getByRole('button', { name: '找灵感' }).click()
  await page.getByRole('tab', { name: '改图' }).click()
  await page.getByRole('button', { name: '换顶帽子' }).click()
  const base = page.getByRole('img', { name: '要修改的图' })
  const [inside, outside] = [await colourAt(base, 0.5, 0.42), await colourAt(base, 0.5, 0.85)]

  await page.getByRole('button', { name: '圈选局部' }).click()
  const painter = page.getByRole('dialog', { name: '圈选要修改的区域' })
  await painter.getByRole('radio', { name: '粗' }).click()
  const canvas = painter.getByRole('img', { name: '涂抹画布' })
  const box = await canvas.boundingBox()
  if (!box) throw new Error('The canvas has no place on the page')
  await page.mouse.move(box.x + 0.35 * box.width, box.y + 0.42 * box.height)
  await page.mouse.down()
  await page.mouse.move(box.x + 0.65 * box.width, box.y + 0.42 * box.height, { steps: 8 })
  await page.mouse.up()
  await painter.getByRole('button', { name: '完成圈选' }).click()
  await expect(painter).toBeHidden()

  await page.getByRole('button', { name: '生成', exact: true }).click()
  const result = page.getByRole('list', { name: '本次生成结果' }).getByRole('img')
  await expect(result).toHaveAttribute('src', /^data:image\/jpeg/)
  expect(distance(await colourAt(result, 0.5, 0.85), outside)).toBeLessThan(12)
  expect(distance(await colourAt(result, 0.5, 0.42), inside)).toBeGreaterThan(40)

  await page.reload()
  const kept = page.getByRole('list', { name: '本机作品列表' }).getByRole('img').first()
  expect(distance(await colourAt(kept, 0.5, 0.85), outside)).toBeLessThan(12)
})

test('the key that scrolls to a new picture orders no other', async ({ page }) => {
  await openDemo(page, '/images')
  await page.getByRole('textbox', { name: '描述' }).fill('一只在江边看船的猫')
  const order = page.getByRole('button', { name: '生成', exact: true })
  await order.focus()
  await page.keyboard.press('Enter')
  await expect(page.getByRole('list', { name: '本次生成结果' }).getByRole('img')).toBeVisible()
  await expect(order).toBeEnabled()
  await expect(order).not.toBeFocused()
  // Yet the keyboard goes on from there.
  await page.keyboard.press('Tab')
  await expect(order).toBeFocused()
})

test('a library of hundreds of pictures holds only those in sight', async ({ page }) => {
  await openDemo(page, '/images')
  await expect(page.getByText('还没有本机作品')).toBeVisible()
  const works = Array.from({ length: WORKS }, (_, index) => galleryImage({ size: '1024x768' }, index))
  await page.evaluate(
    async ([database, works]) => {
      const opened = indexedDB.open(database)
      await new Promise(resolve => opened.addEventListener('success', resolve))
      const change = opened.result.transaction('images', 'readwrite')
      const store = change.objectStore('images')
      for (const { url, ...work } of works) {
        const svg = decodeURIComponent(url.slice(url.indexOf(',') + 1))
        store.put({ ...work, mime: 'image/svg+xml' }, `meta.${work.id}`)
        store.put(new Blob([svg], { type: 'image/svg+xml' }), `blob.${work.id}`)
      }
      await new Promise(resolve => change.addEventListener('complete', resolve))
    },
    [`qc.vnext.imagelib.v1.${demoUser.id}`, works] as const,
  )
  await page.reload()
  const list = page.getByRole('list', { name: '本机作品列表' })
  const more = page.getByRole('button', { name: '加载更多' })
  for (let shown = 12; shown < WORKS; shown *= 2) await more.click()
  await expect(list.getByRole('listitem')).toHaveCount(WORKS)
  await expect(list.getByRole('img').first()).toBeVisible()
  expect(await list.getByRole('img').count()).toBeLessThan(60)

  await list.getByRole('listitem').last().scrollIntoViewIfNeeded()
  await expect(list.getByRole('listitem').last().getByRole('img')).toBeVisible()
  expect(await list.getByRole('img').count()).toBeLessThan(60)
})
