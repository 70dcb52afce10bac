import { expect, test } from 'vitest'
import { makeDemoImageDataUrl } from './artwork'

const draw = (prompt: string, size = '1024x768', index = 0) =>
  decodeURIComponent(makeDemoImageDataUrl(prompt, size, index).split(',')[1] ?? '')

test.each([
  ['雨后的山谷，云雾漫过松林边界', '雨后的山谷，云雾漫过松林边界'],
  ['一二三四五六七八九十一二三四五', '一二三四五六七八九十一二三四…'],
  ['  a \n b ', 'a b'],
  ['<Tom & "Jer">', '&lt;Tom &amp; &quot;Jer&quot;&gt;'],
  ['十三个字之后是一个表情符号🎨🎨', '十三个字之后是一个表情符号🎨…'],
  ['half \ud83c', 'half \ufffd'],
])('shows the prompt %j as %s', (prompt, title) => {
  expect(draw(prompt)).toContain(`>${title}</text>`)
})

test('a size that cannot be read is 1024 by 1024', () => {
  expect(draw('x', 'auto')).toContain('viewBox="0 0 1024 1024"')
  expect(draw('x', '640x')).toContain('1024')
  expect(draw('x', '640x480', 1)).toContain('Nano Banana · 演示 · 640 × 480')
})
