import { expect, it } from 'vitest'
import { countUpTexts } from './countUp'

it.each([
  ['¥1,286.5000', '¥1,125.6875'],
  ['-¥86.50', '-¥75.69'],
  ['¥8000', '¥7000'],
  ['12 元', '11 元'],
])('takes %s through %s on half its way', (text, half) => {
  const textAt = countUpTexts(text)
  expect([textAt?.(0.5), textAt?.(1)]).toEqual([half, text])
})

it.each(['—', '3 of 5', '', `${'9'.repeat(400)}`])('leaves "%s" as it is', text => {
  expect(countUpTexts(text)).toBeNull()
})
