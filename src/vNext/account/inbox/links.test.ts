import { expect, it } from 'vitest'
import { splitLinks } from './links'

it.each([
  ['没有链接', []],
  ['详情见https://qichuan.example/a。谢谢', ['https://qichuan.example/a']],
  ['见（https://qichuan.example/a）', ['https://qichuan.example/a']],
  ['see (https://qichuan.example/a).', ['https://qichuan.example/a']],
  ['https://qichuan.example/wiki/川_(河).', ['https://qichuan.example/wiki/']],
  ['https://qichuan.example/wiki/River_(water).', ['https://qichuan.example/wiki/River_(water)']],
  ['http://a.example?b=1&c=2, https://b.example!', ['http://a.example?b=1&c=2', 'https://b.example']],
  ['javascript:alert(1) ftp://a.example', []],
])('%s', (text, links) => {
  const parts = splitLinks(text)
  expect(parts.flatMap(part => (part.type === 'link' ? part.href : []))).toEqual(links)
  expect(parts.map(({ value }) => value).join('')).toBe(text)
})
