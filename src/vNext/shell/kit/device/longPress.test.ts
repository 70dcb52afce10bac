// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import { swallowNextClick } from './longPress'

it('keeps the click that ends a long press from whatever lies under the finger, and no later one', () => {
  const onClick = vi.fn()
  document.body.addEventListener('click', onClick)
  swallowNextClick()
  document.body.click()
  expect(onClick).not.toHaveBeenCalled()
  document.body.click()
  expect(onClick).toHaveBeenCalledOnce()

  swallowNextClick()
  document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  document.body.click()
  expect(onClick).toHaveBeenCalledTimes(2)
})
