// @vitest-environment jsdom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { laterAnswer, openTestPart } from '../../testing/openTestPart'
import { announcement } from '../../testing/records/inbox'
import { AnnouncementPopup } from './AnnouncementPopup'

const queue = ['一', '二', '三'].map(title => announcement({ id: title, title, imageUrl: null }))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const open = (ack = vi.fn(async () => {}), unacked = async () => queue) =>
  openTestPart(
    <>
      <input aria-label="draft" />
      <AnnouncementPopup />
    </>,
    { announcements: { unacked, ack } },
  )

it('shows one after the other, also when one cannot be acknowledged', async () => {
  const ack = vi.fn(async () => {}).mockRejectedValueOnce(new Error('offline'))
  const page = await open(ack)
  await page.until('还有 2 条未读公告')
  await page.click('已收到')
  await page.until('还有 1 条未读公告')
  // The second half of a double press.
  await page.click('已收到')
  expect(page.has('[aria-label=二]')).toBe(true)
  await page.perform(() => vi.advanceTimersByTimeAsync(400))
  await page.click('已收到')
  expect(page.has('[aria-label=三]')).toBe(true)
  expect(page.element.textContent).not.toContain('条未读公告')
  await page.perform(() => vi.advanceTimersByTimeAsync(400))
  await page.click('已收到')
  await page.until(() => !page.has('[role=dialog]'))
  expect(ack.mock.calls).toEqual([['一'], ['二'], ['三']])
})

it('acknowledges nothing by being closed, and stays closed', async () => {
  const ack = vi.fn(async () => {})
  const page = await open(ack)
  await page.until('还有 2 条未读公告')
  await page.press('Escape')
  await page.until(() => !page.has('[role=dialog]'))
  expect(ack).not.toHaveBeenCalled()

  // A page without pop-ups lay between.
  await page.show(null)
  await page.show(<AnnouncementPopup />)
  await page.perform(() => vi.advanceTimersByTimeAsync(10_000))
  expect(page.has('[role=dialog]')).toBe(false)
})

it('waits while the user writes, also when it comes in the middle of it', async () => {
  const answer = laterAnswer<typeof queue>()
  const page = await open(undefined, () => answer.promise)
  await page.type('draft', '写到一半')
  await page.perform(() => answer.resolve(queue))
  await page.perform(() => vi.advanceTimersByTimeAsync(10_000))
  expect(page.has('[role=dialog]')).toBe(false)
  await page.perform(() => page.find('draft').blur())
  await page.until('还有 2 条未读公告')
})
