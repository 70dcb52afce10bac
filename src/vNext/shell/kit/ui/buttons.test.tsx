// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { openTestPart } from '../../../testing/openTestPart'
import { BusyButton } from './buttons'

it('the rest of a double click orders nothing a second time', async () => {
  const order = vi.fn()
  const page = await openTestPart(
    <BusyButton busy={false} onClick={order}>
      下单
    </BusyButton>,
  )
  for (const detail of [1, 2]) {
    await page.perform(() =>
      page.find('下单').dispatchEvent(new MouseEvent('click', { bubbles: true, detail })),
    )
  }
  expect(order).toHaveBeenCalledOnce()
})
