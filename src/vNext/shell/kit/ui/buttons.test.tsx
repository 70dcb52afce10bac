// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { openTestPart } from '../../../testing/openTestPart'
import { BusyButton } from './buttons'

it.each([
  ['click', [1, 2], 0],
  ['tap on a phone, which does not count them,', [1, 1], 100],
])('the rest of a double %s orders nothing a second time', async (_, details, clientX) => {
  const order = vi.fn()
  const page = await openTestPart(
    <BusyButton busy={false} onClick={order}>
      下单
    </BusyButton>,
  )
  for (const detail of details) {
    await page.perform(() =>
      page.find('下单').dispatchEvent(new MouseEvent('click', { bubbles: true, detail, clientX })),
    )
  }
  expect(order).toHaveBeenCalledOnce()
})
