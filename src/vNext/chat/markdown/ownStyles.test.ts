// @vitest-environment jsdom
import { expect, it } from 'vitest'
import { sanitizeInlineSvg } from './inlineSvg'

it.each([
  ['a font whose address has semicolons', '@import url("https://x.cn/a?b=4;7&c");.a{fill:red}', 'fill:red;'],
  ['a rule that would leave the frame', '.a{fill:red;position:fixed;stroke:url(https://x.cn)}', 'fill:red;'],
])('keeps the colours beside %s', (_, rules, style) => {
  const svg = sanitizeInlineSvg(`<svg><style>${rules}</style><path class="a"/></svg>`)
  expect(svg).toBe(`<svg><path style="${style}"></path></svg>`)
})

it('keeps a drawing within its card, however large it makes itself', () => {
  const rules = 'svg { width: 800px; min-width: 800px; color: red }'
  const svg = sanitizeInlineSvg(`<svg viewBox="0 0 800 400"><style>${rules}</style><path/></svg>`)
  expect(svg).toContain('style="color: red; max-width: 800px;"')
})
