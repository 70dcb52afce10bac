import { expect, it } from 'vitest'
import { visibleArea } from './visibleArea'

it('knows a keyboard from a page that was enlarged', () => {
  const area = (offsetTop: number, height: number, scale: number) =>
    visibleArea({ offsetTop, height, scale }, 800)
  expect(area(300, 400, 1)).toEqual({ top: 300, height: 400 })
  expect(area(250, 400, 2)).toEqual({ top: 0, height: 800 })
  expect(visibleArea(null, 800)).toEqual({ top: 0, height: 800 })
})
