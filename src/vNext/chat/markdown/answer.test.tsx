// @vitest-environment jsdom
import type { RootContent } from 'mdast'
import { act, type ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { beforeAll, describe, expect, it } from 'vitest'
import { createAnswerReader } from './answer'
import { Markdown } from './Markdown'
import { parseMarkdown } from './syntax'
import { tidyAnswer } from './tidyAnswer'
import { toHtmlTree } from './toHtmlTree'
import { formulaRenderer, highlighter } from './tools'
import { toReact } from './toReact'

beforeAll(() => Promise.all([formulaRenderer.load(), highlighter.load()]))

// Each of them once broke a reader that cut at the wrong place.
const NASTY = {
  lists:
    '- a\n- b\n\n- c\n\n  more c\n\n      code\n- d\n  - e\n\n    f\n* other\n1. x\n3. y\n\n\n2) z\n\ntext\n',
  tight: '一：\n- a\n- b\n二：\n1. c\n   - d\n# H\n2. e\n\n\n- [ ] f\n- [x] g\n\n***\n- \n\n  h',
  numbers: '2. a\n5. b\n6. c\n1. d\n1. e\n   3. f\n   2. g\n',
  lazy: '> quote\nlazy\n> - item\nlazy too\n\n> new\n===\n- item\nlazy\n---\npara\n- \npara\n-\n\n> ```\ncode?\n',
  fences:
    'a\n```js\nconst a = 1\n\n# no heading\n~~~\n```\n~~~~\n```\n~~~\n~~~~\n- ```\n  in list\n\n  ```\nb\n    ```\n',
  tables:
    'text\n| a | b |\n|--|:-:|\n| 1 | `\\|` |\nrow\n\n| no | table |\n| - |\n\na | b\n-|-\n# H\n| x |\n|-|\n- l\n',
  html: '<div>\n*a*\n\n*b*\n</div>\ntext\n<!-- c\n\nd -->\ne <b>f</b>\n\n<script>\n\n*g*\n</script>\n*h*\n<br>i\n',
  setext: 'a\nb\n===\nc\n---\n- d\n---\n\ne\n\n===\n    f\n\n    g\n\nh\n-- \n--\n',
  formulas: '中 $a$ 和\n$$\nx\n\n# y\n$$\nb $$c$$ d\n- $$\n  z\n  $$\n\n$$\n$$\nrest $5$\n$$ x\n',
  references:
    '[a] and [b][c], ![d]\n\n- [A]\n\n[a]: /1\n"title\n\n[c]: /2\n  (two\nlines)\n\n[a]: /3\n> [d]: /4\n\n[a] [d] [e]\n',
  footnotes:
    'a[^2] b[^1]\n\n- c[^1] [^3]\n\n[^1]: one [a]\n\n    more[^3]\n\ntext[^2]\n\n[^2]: two\n[^3]: three\nlazy\n\n[a]: /x\n',
  breaks: 'a  \nb\\\nc\r\n\r\nd\r\n- e\r\n\r\n  f\n\n\n\n  \n\t\n\tcode\n  \n  g\n',
} as const

/** The same text by one call of the parser and one of the converter. */
function wholeTree(text: string) {
  const nodes = parseMarkdown(text)
  const block = { start: 0, source: text, nodes, labels: [], targets: [], links: [], notesBefore: [] }
  return [
    ...toHtmlTree({ ...block, kind: 'text' }).children,
    ...toHtmlTree({ ...block, kind: 'footnotes' }).children,
  ]
}

/** Without positions, which count from where the parser began. */
const plain = (tree: unknown): string =>
  JSON.stringify(tree, (key, value) => (key === 'position' ? undefined : value))

describe('an answer that grows', () => {
  it.each(Object.entries(NASTY))('%s: is read at every length as the whole text is', (_, text) => {
    const read = createAnswerReader()
    for (let length = 1; length <= text.length; length++) {
      const soFar = text.slice(0, length)
      const tree = read(soFar).flatMap(block => toHtmlTree(block).children)
      expect(plain(tree), JSON.stringify(soFar)).toBe(plain(wholeTree(soFar)))
    }
  })

  it.each(Object.entries(NASTY))('%s: ends as the page that the whole text gives', async (_, text) => {
    const page = openPage()
    for (let length = 0; length < text.length; length += 7) {
      await page.show(<Markdown content={text.slice(0, length)} generating />)
    }
    await page.show(<Markdown content={text} generating={false} />)
    const grown = [...page.host.querySelectorAll('.qc-md-part')].map(htmlIn).join('')
    await page.show(toReact({ type: 'root', children: wholeTree(tidyAnswer(text)) }))
    expect(grown).toBe(htmlIn(page.host))
    await page.close()
  })

  it('keeps the numbers that its items skip to', () => {
    const html = plain(wholeTree('2. a\n5. b\n6. c\n1. d\n1. e'))
    expect(html.match(/"(?:start|value)":"?\d/g)).toEqual(['"start":2', '"value":"5', '"value":"1'])
  })

  it('is read anew where a formula turns out to be prices', () => {
    const read = createAnswerReader()
    read('a\n$$\n\n')
    const text = 'a\n\\$\\$\n\nb'
    expect(plain(read(text).flatMap(block => toHtmlTree(block).children))).toBe(plain(wholeTree(text)))
  })

  it('parses neither finished blocks nor the finished items of a list again', () => {
    const read = createAnswerReader()
    const text = 'first\n\n| a |\n|---|\n| 1 |\n\n- one\n- two\n- three\n- fo'
    read(text)
    const before = read(`${text}u`)
    const after = read(`${text}ur`)
    expect(after.map((block, index) => block === before[index])).toEqual([true, true, false])
    const [items, grown] = [before, after].map(blocks => childrenOf(blocks.at(-1)?.nodes[0]))
    expect(grown?.map((item, index) => item === items?.[index])).toEqual([true, true, false, false])
  })
})

const childrenOf = (node: RootContent | undefined) => (node && 'children' in node ? node.children : [])

function openPage() {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true })
  const host = document.createElement('div')
  const root = createRoot(host)
  return {
    host,
    show: (content: ReactNode) => act(async () => root.render(content)),
    close: () => act(async () => root.unmount()),
  }
}

/** Without the line breaks between elements, which no page shows, and with attributes in one order. */
function htmlIn(element: Element): string {
  for (const child of element.querySelectorAll('*')) {
    const attributes = [...child.attributes].sort((a, b) => a.name.localeCompare(b.name))
    for (const { name } of attributes) child.removeAttribute(name)
    for (const { name, value } of attributes) child.setAttribute(name, value)
  }
  return element.innerHTML.replace(/>\s+/g, '>').replace(/\s+</g, '<')
}
