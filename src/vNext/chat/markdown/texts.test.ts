// @vitest-environment jsdom
import { describe, expect, it } from 'vitest'
import { fenceInlineSvg, sanitizeDiagram, sanitizeInlineSvg, sanitizeSvgAddress } from './inlineSvg'
import { markdownToPlainText } from './plainText'
import { prepareMarkdown } from './prepareMarkdown'
import { parseMarkdown } from './syntax'
import { tidyAnswer } from './tidyAnswer'
import { nodeToHtml } from './toHtmlTree'

const source = (index: number, url = `https://s.cn/${index}`) => ({ index, title: '', url })

describe('prepareMarkdown', () => {
  it('gives a growing text what it would give the text at once', () => {
    const text = '\\(a\\) ``\\(b\\)`` \\(c\\)\n```\n\\(d\\)\n``` \\(e\\) `\\(f\\)\n\\(g\\)` \\(h\\)```\\(i\\)'
    for (let length = 1; length <= text.length; length++) {
      const grown = prepareMarkdown(text.slice(0, length))
      prepareMarkdown('\\')
      expect(grown).toBe(prepareMarkdown(text.slice(0, length)))
    }
  })

  it.each([
    ['formulas', `${String.raw`\( x \)\(\) and \[y`}\nz\\]`, [], '$x$\\(\\) and $$y\nz$$'],
    [
      'amounts in formulas',
      '\\(x + $3\\), \\[\\text{if $0<y$} \\$4\\]',
      [],
      '$x + \\$3$, $$\\text{if $0<y$} \\$4$$',
    ],
    ['formulas in code', '`\\(x\\)`\n```\n\\(y\\)\n```\n\\(z\\)', [], '`\\(x\\)`\n```\n\\(y\\)\n```\n$z$'],
    [
      'a formula without marks',
      'a\n\\begin{align}\nb\n\\end{align}',
      [],
      'a\n$$\n\\begin{align}\nb\n\\end{align}\n$$',
    ],
    [
      'a formula whose marks stand further away',
      '$$\n\\color{red}\n\\begin{align}\nb\n\\end{align}\n$$',
      [],
      '$$\n\\color{red}\n\\begin{align}\nb\n\\end{align}\n$$',
    ],
    ['an open fence', '```\n\\(x\\) [1]', [source(1)], '```\n\\(x\\) [1]'],
    [
      'Markdown with code in it',
      '```markdown\n```sh\na\n```\n\n## B\n```\nc\n```\nd\n```\ne\n```md\nf\n```\ng',
      [],
      '````markdown\n```sh\na\n```\n\n## B\n```\nc\n```\nd\n````\ne\n```md\nf\n```\ng',
    ],
    [
      'Markdown in longer marks',
      '````\n```md\n```a\n```\n```\n````',
      [],
      '````\n```md\n```a\n```\n```\n````',
    ],
    [
      'Markdown that ends in bold',
      '```md\n**a**\n```\nb\n```\nc\n```',
      [],
      '```md\n**a**\n```\nb\n```\nc\n```',
    ],
    ['citations', 'a[1][3] `[1]`', [source(1), source(2)], 'a[[1]](https://s.cn/1)[3] `[1]`'],
    ['a link that looks like one', '[1](https://x.cn)', [source(1)], '[1](https://x.cn)'],
    [
      'an address that would end early',
      '[1]',
      [source(1, 'https://s.cn/a_(b) c')],
      '[[1]](https://s.cn/a_%28b%29%20c)',
    ],
  ])('%s', (_, text, sources, expected) => {
    expect(prepareMarkdown(text, sources)).toBe(expected)
  })
})

it('markdownToPlainText leaves one line of words', () => {
  const answer =
    '# 标题\n\n- **粗** 和 [链接](https://a.cn) ![图](b.png)\n> `x_1` ~~旧~~ *斜* 2*3*4 a_b_c\n```js\ncode\n```\n```c++\nx ='
  expect(markdownToPlainText(answer)).toBe('标题 粗 和 链接 x_1 旧 斜 2*3*4 a_b_c x =')
})

describe('what models write and mean', () => {
  const elements = (text: string) => {
    const names: string[] = []
    const html = JSON.stringify(
      parseMarkdown(tidyAnswer(text)).map(node => nodeToHtml(node)),
      (key, value) => {
        if (key === 'className' && String(value).includes('math'))
          names.push(String(value).split(',').at(-1) ?? '')
        if (key === 'tagName' && /^(?:strong|em|del|a)$/.test(value)) names.push(value)
        return value
      },
    )
    return { names, html }
  }
  it.each([
    ['价格 $5 到 $10', []],
    ['$5 for one, $6 for two', []],
    ['- Joe ($$), **good**\n- Ann ($$)', ['strong']],
    [
      '$3$ 和 $x^2$ 与 $ x $，共 $5\\text{ 元}$',
      ['math-inline', 'math-inline', 'math-inline', 'math-inline'],
    ],
    ['从 $5 起，公式 $x$ 成立', ['math-inline']],
    ['$5 for $n$ people, 5$ in the US and 10$ here', ['math-inline']],
    [String.raw`共 $\$20 + \$5$，付 $x$`, ['math-inline', 'math-inline']],
    ['It costs $5. Use `x` to get $x$', ['math-inline']],
    ['是 $$x$$ 吗', ['math-display']],
    ['为 $$\\begin{a}\n\n- b\n\\end{a}$$，其中 $x$', ['math-display', 'math-inline']],
    ['- 得 $$a\n= b$$\n- 完 **好**', ['math-display', 'strong']],
    ['**注意：**内容和**“重点”**是*这个。*对', ['strong', 'strong', 'em']],
    ['**Note:**text，用Python**3.12**版', ['strong', 'strong']],
    ['2*3*4=24，(a+b)*c*d，x**2 + y**2，2**3 和 2**4', []],
    ['$$$ 很贵\n\n**好**', ['strong']],
    ['3~5 天，约 10~20 元，~~旧~~，~~原价（含税）~~现价', ['del', 'del']],
    ['目录 $HOME 和 $PATH', []],
    ['其中 $2x $、$ AB$ 与 $AB CD$', ['math-inline', 'math-inline', 'math-inline']],
    ['5$ - 10$ per month, 9$ or $x$', ['math-inline']],
    ['$5 for a seat ($x$ seats) at $60 km per hour$', ['math-inline', 'math-inline']],
    ['US$，5$ + 6$，7$ 或 $8，$x$', ['math-inline']],
    ['当（$ |x| < 1$）时\n$\n|x| = a$，$8 - $20 = $-12', ['math-inline', 'math-inline']],
    ['$$Cu($$Ⅱ$$)$$ 与 H$_2$O', ['math-display', 'math-display', 'math-inline']],
    ['$\\triangle$ABC', ['math-inline']],
    ['- **甲**（川菜，$$）\n- **乙**（粤菜，$$）', ['strong', 'strong']],
    ['货币（$、€）与（$、¥）', []],
    ['$()$ 合法，而 $)()$ 不是', ['math-inline', 'math-inline']],
    ['沙县（小吃，$）、拉面（面食，$）', []],
    ['沙县（小吃（面），$）、拉面（大 $9，小 $）、货币（$、¥）', []],
    ['甲（$$）$25/人，乙（$$）', []],
    ['- 价格：$$\n- **甲**\n- 价格：$$', ['strong']],
    ['| 店 | 价 |\n|-|-|\n| 甲 | $$ |\n\n$$\nx\n$$', ['math-display']],
    ['水在 $25^\\circ$C，$^{235}_{92}$U', ['math-inline', 'math-inline']],
    ['| $P(A|B)$ | $\\|x\\|$ |\n|-|-|\n|US$|HK$|', ['math-inline', 'math-inline']],
    ['见 https://a.cn/b，再看[c](https://d.cn)。', ['a', 'a']],
  ])('%s', (text, expected) => {
    expect(elements(text).names).toEqual(expected)
  })
  it.each([
    ['##一、甲\n乙', ['heading', 'paragraph']],
    ['#标签', ['paragraph']],
    ['甲\n---\n乙', ['paragraph', 'thematicBreak', 'paragraph']],
    ['|a|\n|-|\n|1|\n注：甲', ['table', 'paragraph']],
    ['1. 甲\n**乙：**\n2. 丙', ['list', 'paragraph', 'list']],
    ['1. 甲\n**乙：**文\n2. 丙', ['list']],
    ['1. 甲\n**乙：**`丙`\n2. 丁', ['list']],
    ['- 甲\n**乙**', ['list', 'paragraph']],
    ['- 甲\n    - 乙\n**丙**', ['list', 'paragraph']],
    ['1. 甲\n**乙**\n丙\n2. 丁', ['list', 'paragraph', 'paragraph', 'list']],
    ['|价 ($)|本 ($)|\n|-|-|', ['table']],
  ])('tells the blocks apart: %j', (text, types) => {
    expect(parseMarkdown(tidyAnswer(text)).map(({ type }) => type)).toEqual(types)
  })
  it('leaves dollar signs alone in addresses and in HTML', () => {
    expect(elements('见 https://a.cn/?$top=2 与\n\n<p>$5</p>').html).not.toContain('\\')
  })
  it('takes no price for the beginning of a formula in the next item or row', () => {
    const { html } = elements(
      '- $5\n- $x$\n- $6\n\n|$5|5$|\n|-|-|\n|$x$|$6|\n|7$|$x$|\n| $8 | $-x$ |\n|$9|b|\n|$x$|a|',
    )
    expect(html.match(/"value":"-?x"/g)).toHaveLength(5)
  })
  it('keeps code with bars in its cell of a table, and elsewhere as it is', () => {
    expect(elements('| a | b |\n|-|-|\n| `x || y` | 或 |').html).toContain('"value":"x || y"')
    expect(elements('图：\n\n    |x|\n    |y|').html).toContain('"value":"|x|\\n|y|\\n"')
    expect(elements('|x| 与 `x || y`').html).toContain('"value":"x || y"')
  })
  it('keeps line breaks, but for the one that a displayed formula makes by itself', () => {
    expect(elements('床前明月光，\n　　疑是地上霜。').html).toMatch(/"tagName":"br".*"　　疑是/)
    expect(elements('$$x$$\n其中').html).not.toContain('"tagName":"br"')
  })
  it('holds a formula and the comma behind it together', () => {
    const { html } = elements(`设 $${'x'.repeat(50)}$，则`)
    expect(html).toMatch(/qc-md-held.*"value":"x+".*"value":"，"\}\].*"value":"则"/)
  })
  it('sets small numbers low and high, but not in code', () => {
    expect(tidyAnswer('H<sub>2</sub>O，Fe<sup>3+</sup>，`<sub>2</sub>`')).toBe('H₂O，Fe³⁺，`<sub>2</sub>`')
  })
  it.each([
    ['见 https://a.cn/b，再看', 'https://a.cn/b'],
    ['打开 www.12306.cn，然后登录', 'http://www.12306.cn'],
    ['打开https://12306.cn然后登录', 'https://12306.cn'],
    ['维基(https://a.cn/b_(c))。', 'https://a.cn/b_(c)'],
    ['官网(https://a.cn)。', 'https://a.cn'],
    ['官网**https://a.cn**，再看', 'https://a.cn'],
    ['官网**https://a.cn/b**，再看', 'https://a.cn/b'],
  ])('ends a bare address where the sentence goes on: %s', (text, address) => {
    expect(elements(text).html).toContain(`"href":"${address}"`)
  })
  it.each(["    awk '{print $1, $2}'", '~~~\nawk $1, $2\n~~~', '````\n```\n$1, $2\n````', '`` `$1, $2` ``'])(
    'leaves code as it is: %s',
    text => expect(tidyAnswer(prepareMarkdown(text))).toBe(text),
  )
  it('shows what no parser gets through as it stands', () => {
    expect(elements('>'.repeat(5000)).html).toContain('>'.repeat(4000))
    expect(elements('*a_ '.repeat(2000)).html).toContain('*a_ *a_ *a_')
    expect(elements('a\n=\n'.repeat(2000)).names).not.toContain('h1')
  })
})

describe('drawings', () => {
  it('move out of the running text, but not out of code', () => {
    expect(fenceInlineSvg('a <svg >1</svg> b')).toBe('a \n\n```svg\n<svg >1</svg>\n```\n\n b')
    expect(fenceInlineSvg('```\n<svg>1</svg>\n```')).toBe('```\n<svg>1</svg>\n```')
  })

  it.each([
    ['200', '0 0 200 100'],
    ['100%', '0 0 800 100'],
  ])('scale to their place: %s', (width, box) => {
    const svg = sanitizeInlineSvg(` <svg width="${width}" height="100"><path d="M0 0"/></svg>`) ?? ''
    expect(svg).toContain(`viewBox="${box}"`)
    expect(svg).not.toMatch(/ (?:width|height)=/)
  })

  it.each([
    ['width="200" viewBox="0 0 1000 500"', '200px'],
    ['width="100%" viewBox="0 0 320 200"', '320px'],
    ['viewBox="0 0 24 24"', '240px'],
  ])('are not blown up: %s', (size, width) => {
    expect(sanitizeInlineSvg(`<svg ${size}><path d="M0 0"/></svg>`)).toContain(`max-width: ${width}`)
  })

  it.each([
    ['script', '<script>alert(1)</script>', /script|alert/],
    ['handlers', '<path onclick="alert(1)"/>', /onclick/],
    ['HTML', '<foreignObject><b>x</b></foreignObject>', /foreignObject|<b>/i],
    ['web images', '<image href="https://x.cn/a.png"/>', /x\.cn/],
    ['web filters', '<filter><feImage href="https://x.cn/a.png"/></filter>', /x\.cn/],
    ['web patterns', '<pattern xlink:href="https://x.cn/a.svg#b"/>', /x\.cn/],
    ['web styles', '<path style="fill:url(https://x.cn/a)"/>', /x\.cn/],
    ['web paint', '<path fill="url( \'https://x.cn/a\')"/>', /x\.cn/],
    ['styles of pictures', '<image href="data:image/png,x" style="mask:url(https://x.cn/a)"/>', /x\.cn/],
    ['escaped styles', '<path style="fill:u\\72l(https://x.cn/a)"/>', /x\.cn/],
    ['escaped masks', '<path mask="u\\72l(https://x.cn/a)"/>', /x\.cn/],
    ['covers of the page', '<path style="position:fixed;inset:0"/>', /fixed/],
    ['masks within masks', '<mask id="a"><path mask="URL(#b)"/></mask><mask id="b"/>', /mask="/],
    ['masks named as gradients', '<mask id="a"><path mask="url(#a)"/></mask><filter id="a"/>', /mask="/],
    ['links', '<a href="https://x.cn"><text>t</text></a>', /<a|x\.cn/],
  ])('lose %s', (_, content, forbidden) => {
    const svg = sanitizeInlineSvg(`<svg viewBox="0 0 1 1">${content}<circle r="1"/></svg>`)
    expect(svg).toContain('<circle')
    expect(svg).not.toMatch(forbidden)
  })

  it('keep the pictures that they bring along, and gradients apart from those of other drawings', () => {
    const text =
      '<svg><image href="data:image/png;base64,AA"/><path id="g" fill="url(#g)"/><text><textPath href="#g">t</textPath></text><path fill="#abc"/></svg>'
    const [first, second] = [text, text].map(sanitizeInlineSvg)
    expect(first).toMatch(/data:image\/png.* id="(\S+)" fill="url\(#\1\)".*"#\1".*"#abc"/)
    expect(second).not.toBe(first)
  })

  it('keep the rules that they bring along, at the parts that they mean', () => {
    const rules = '.a, #b { fill: red } /* no { */ @media print { .a { fill: blue } } path { fill: green }'
    const parts = '<path class="a" style="stroke: pink"/><path id="b"/><path/><g/>'
    expect(sanitizeInlineSvg(`<svg><style>${rules}</style>${parts}</svg>`)).toMatch(
      /<path style="fill: green;fill: red;stroke: pink"><\/path><path [^>]*style="fill: green;fill: red;"><\/path><path style="fill: green;"><\/path><g><\/g>/,
    )
    const outside = '<svg><style>path { fill: url(https://x.cn/a) }</style><path/></svg>'
    expect(sanitizeInlineSvg(outside)).toBe('<svg><path></path></svg>')
    const fadingIn = '<svg><style>path { opacity: 0; animation: a 1s forwards }</style><path/></svg>'
    expect(sanitizeInlineSvg(fadingIn)).not.toContain('opacity')
  })

  it('that are diagrams keep words and links, and fetch nothing', () => {
    const svg = sanitizeDiagram(
      '<svg viewBox="0 0 9 9"><style>@import "https://x.cn/a"</style><a xlink:href="https://a.cn"><foreignObject><p style="background:url(https://x.cn/b)">词<img src="https://x.cn/c"></p></foreignObject></a></svg>',
    )
    expect(svg).toMatch(/xlink:href="https:\/\/a.cn".*<p>词<\/p>/)
    expect(svg).not.toContain('x.cn')
  })

  it('that are diagrams name nothing that the application could take for its own', () => {
    const svg = sanitizeDiagram(
      '<svg id="m1"><g id="m1-a"/><g id="webkit" data-mid="x"/><foreignObject><b id="androidBridge">词</b></foreignObject></svg>',
    )
    expect(svg).toContain('id="m1-a"')
    expect(svg).not.toMatch(/webkit|androidBridge|data-mid/)
  })

  it('that come as an address are cleaned, too', () => {
    const svg = '<svg viewBox="0 0 1 1"><mask id="a"><path mask="url(#b)"/></mask><path d="M0 0"/></svg>'
    for (const address of [
      `data:image/svg+xml;utf8,${encodeURIComponent(`<!-- a -> b -->${svg}<!-- c -->`)}`,
      `data:image/svg+xml;base64,${btoa(`<?xml version="1.0"?>\n${svg}`)}`,
    ]) {
      const shown = decodeURIComponent(sanitizeSvgAddress(address) ?? '')
      expect(shown).toContain('xmlns="http://www.w3.org/2000/svg"')
      expect(shown).not.toContain('mask="')
    }
  })

  it('are none without a drawing in them', () => {
    const icons = ['<use href="#a"/>', '<symbol id="a"><path/></symbol>'].map(icon => `<svg>${icon}</svg>`)
    const two = '<svg><path/></svg>'.repeat(2)
    const outside = '<svg><image href="https://x.cn/a.png"/></svg>'
    for (const code of [
      'text',
      '<b><svg><path/></svg></b>',
      '<svg><path/></svg><p>a</p>',
      two,
      outside,
      ...icons,
    ]) {
      expect(sanitizeInlineSvg(code)).toBeNull()
    }
  })
})
