import { expect, it } from 'vitest'
import { classifyStatusBarColor, parseCssColor } from './statusBar'

it.each([
  ['rgb(245, 241, 232)', { darkBackground: false, hex: '#f5f1e8' }],
  ['RGBA(32 39 46 / 50%)', { darkBackground: true, hex: '#20272e' }],
  ['transparent', null],
  ['rgb(1, 2)', null],
  [null, null],
])('judges the bar over %s', (color, expected) => {
  expect(classifyStatusBarColor(color)).toEqual(expected)
})

it('reads the opacity as a number or a share', () => {
  expect(
    ['rgba(0, 0, 0, 0)', 'rgb(0 0 0 / 25%)', 'rgb(0, 0, 0)'].map(text => parseCssColor(text)?.alpha),
  ).toEqual([0, 0.25, 1])
})
