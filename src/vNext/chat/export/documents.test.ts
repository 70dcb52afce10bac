import { strFromU8, unzipSync } from 'fflate'
import { describe, expect, it } from 'vitest'
import { extractSheetText } from '../attachments/readSheets'
import { extractSlidesText } from '../attachments/readSlides'
import { extractDocxText } from '../attachments/readWord'
import { parseDocLines } from './docBlocks'
import { cellValue, parseMarkdownTables } from './markdownTables'
import { exportFileName } from './saveExport'
import { buildMessagePptx } from './slideDeck'
import { paginateSlideText, wrapSlideText } from './slidePages'
import { buildMessageDocx, columnWidths } from './wordDocument'
import { buildXlsxBase64, uniqueSheetName } from './workbook'

const bytesOf = (base64: string) => new Uint8Array(Buffer.from(base64, 'base64'))
const partOf = (base64: string, path: string) => {
  const part = unzipSync(bytesOf(base64))[path]
  return part ? strFromU8(part) : ''
}

// Each of these characters alone makes an office program call the file damaged.
const HOSTILE = '甲\u0000\u000b乙 <&> "\ud83d" \uffff'
const HARMLESS = '甲乙 <&> ""'

describe('Word file', () => {
  it('holds the answer, safe for any office program', async () => {
    const file = await buildMessageDocx(
      HOSTILE,
      `${HOSTILE}\n\n| a | b |\n|---|---|\n| 1 |\n\n[x](https://a.b/?c=1&d=2)`,
    )
    const text = await extractDocxText(bytesOf(file))
    expect(text).toBe(`${HARMLESS}\n\n${HARMLESS}\n\na\tb\n1\t\n\nx`)
    expect(partOf(file, 'word/_rels/document.xml.rels')).toContain('https://a.b/?c=1&amp;d=2')
  })

  it('writes formulas as equations, as text where Word has no form for them', async () => {
    const file = await buildMessageDocx('t', '能量 $\\frac12mv^2$\n$$\n\\omega \\in A\n$$\n$\\unknown x$')
    expect(await extractDocxText(bytesOf(file))).toBe(
      't\n\n能量 $\\frac{1}{2}mv^{2}$\n\n$ω∈A$\n\n\\unknown x',
    )
  })

  it('begins a new numbered list where the answer does', async () => {
    const lists = async (markdown: string) => {
      const xml = partOf(await buildMessageDocx('t', markdown), 'word/document.xml')
      const ids = Array.from(xml.matchAll(/<w:numId w:val="(\d+)"\/>/g), match => match[1])
      return ids.map(id => [...new Set(ids)].indexOf(id))
    }
    expect(await lists('1. a\n2. b\n1. c')).toEqual([0, 0, 1])
    expect(await lists('1. a\n1. b')).toEqual([0, 0])
    expect(await lists('1. a\n文\n2. b')).toEqual([0, 1])
    expect(await lists('1. a\n- b\n2. c')).toEqual([0, 1, 0])
    expect(await lists('1. a\n2. b\n  1. c\n3. d')).toEqual([0, 0, 1, 0])
    expect(await lists('- a\n  1. b\n- c\n  1. d\n  3. e')).toEqual([0, 1, 0, 2, 3])
    const numbering = partOf(await buildMessageDocx('t', '3. a'), 'word/numbering.xml')
    expect(numbering).toContain('<w:start w:val="3"/>')
  })

  it('shares the page among the columns, wide or many', () => {
    expect(columnWidths([['短'], ['长'.repeat(300)]])).toEqual([560, 8466])
    const [first, second] = columnWidths([['[甲](https://a.b/very/long/address)'], ['乙']])
    expect(first).toBe(second)
    for (const columns of [3, 16, 40]) {
      const texts = Array.from({ length: columns }, (_, index) => ['字'.repeat(index === 0 ? 200 : 1)])
      const widths = columnWidths(texts)
      expect(widths.reduce((sum, width) => sum + width, 0)).toBeLessThanOrEqual(9030)
      expect(Math.min(...widths)).toBeGreaterThan(200)
    }
  })
})

describe('slides', () => {
  const pages = (markdown: string) => paginateSlideText('题', parseDocLines(markdown))

  it('goes on under the same title and loses nothing', () => {
    const text = '字'.repeat(600)
    const [first, second, ...rest] = pages(`## 长\n${text}`)
    expect([first?.title, second?.title, rest.length]).toEqual(['长', '长（续）', 0])
    expect([...(first?.bullets ?? []), ...(second?.bullets ?? [])].join('')).toBe(text)
    expect(wrapSlideText(first?.bullets[0] ?? '')).toHaveLength(9)
  })

  it('never halves an address', () => {
    const address = `https://a.b/${'c'.repeat(40)}`
    const [first, second] = pages(`${'字'.repeat(310)}${address}`)
    expect([first?.bullets[0]?.includes('http'), second?.bullets]).toEqual([false, [address]])
  })

  it('breaks English between words', () => {
    const [first, second] = pages('internationalisation '.repeat(60))
    expect(first?.bullets[0]).toMatch(/ internationalisation$/)
    expect(second?.bullets[0]).toMatch(/^internationalisation /)
  })

  it('starts a slide for every heading, and says so when there is nothing to show', () => {
    expect(pages('# a\n# b\n1. c\n---')).toEqual([
      { title: 'a', bullets: [] },
      { title: 'b', bullets: ['1. c'] },
    ])
    expect(pages('')).toEqual([{ title: '题', bullets: ['（本条回答没有可放入幻灯片的文字）'] }])
  })

  it('writes a deck that reads back, the answer’s own title on its cover', async () => {
    const deck = await buildMessagePptx('题', `# 总结\n## 题\n${HOSTILE}\n\n| **a** | b |\n|---|---|`)
    expect(await extractSlidesText(bytesOf(deck))).toBe(
      `【第 1 页】\n题\n总结 · 由栖川生成\n\n【第 2 页】\n题\n${HARMLESS}\na\u3000b`,
    )
  })
})

describe('tables', () => {
  it.each([
    ['12.50%', 0.125],
    ['-3', -3],
    ['0.5', 0.5],
    ['007', '007'],
    ['1,234', '1,234'],
    ['+1', '+1'],
    ['1e5', '1e5'],
    ['1234567890123456', '1234567890123456'],
    ['=1+1', '=1+1'],
  ])('reads the cell %s as %j', (text, value) => expect(cellValue(text)).toBe(value))

  it('begins a sheet with its title, also right below another table', () => {
    const tables = parseMarkdownTables('|a|b|\n|-|-|\n|1|2|\n## 工作表：收入|支出\n|c|d|\n|-|-|')
    expect(tables.map(({ name, rows }) => [name, rows.length])).toEqual([
      ['表1', 2],
      ['收入|支出', 1],
    ])
  })

  it('finds tables by their lines, and names above them', () => {
    const tables = parseMarkdownTables(
      '## 工作表： 销售 \n说明\n|a|b\n|-|-|\n|**1**|2**3**4|\n|`=A1`\n> x | y\n\n```\n|c|\n```\na | b\n-|-\n1 | `c|d`',
    )
    expect(tables).toEqual([
      {
        name: '销售',
        rows: [['a', 'b'], [1, '2**3**4'], ['=A1']],
        rawRows: [['a', 'b'], ['**1**', '2**3**4'], ['`=A1`']],
      },
      { name: '表2', rows: [['c']], rawRows: [['c']] },
      {
        name: '表3',
        rows: [
          ['a', 'b'],
          [1, 'c|d'],
        ],
        rawRows: [
          ['a', 'b'],
          ['1', '`c|d`'],
        ],
      },
    ])
  })

  it('gives every sheet a name that spreadsheet programs accept', () => {
    const used = new Set<string>()
    const names = ['a/b?', 'Data', 'data', "'x'", '', '长'.repeat(40), '长'.repeat(40)]
    expect(names.map(name => uniqueSheetName(name, used))).toEqual([
      'a b',
      'Data',
      'data(2)',
      'x',
      'Sheet',
      '长'.repeat(31),
      `${'长'.repeat(28)}(2)`,
    ])
  })

  it('writes a workbook that reads back, texts never as formulas', async () => {
    const link = '[官网](https://a.b/?c=1&d=2)'
    const file = await buildXlsxBase64(
      `|=1+1|12.50%|50%|\n|${HOSTILE}|${link}|见 ${link}|\n\n## 工作表：<二>\n|${'长'.repeat(50)}|\n|$x^2$|\`\\d\\.\`|`,
    )
    expect(await extractSheetText(bytesOf(file))).toBe(
      `# 表1\n=1+1,12.50%,50%\n"${HARMLESS.replaceAll('"', '""')}",官网,见 官网（https://a.b/?c=1&d=2）\n\n# <二>\n${'长'.repeat(50)}\nx²,\\d\\.`,
    )
    expect(partOf(file, 'xl/worksheets/_rels/sheet1.xml.rels')).toContain('"https://a.b/?c=1&amp;d=2"')
    const sheet = partOf(file, 'xl/worksheets/sheet2.xml')
    expect(sheet).not.toContain('<f>')
    expect(sheet).toContain('width="42"')
    expect(sheet).toContain('ht="56"')
    await expect(buildXlsxBase64('没有表格')).rejects.toThrow('这条回答里没有表格内容，无法导出 Excel')
  })
})

it.each([
  ['  ', '栖川回答'],
  ['a/b: c?', 'a_b_ c_'],
  ['字'.repeat(60), '字'.repeat(40)],
  [`${'字'.repeat(39)}😀`, '字'.repeat(39)],
])('names the file of "%s" %s', (title, name) => expect(exportFileName(title)).toBe(name))
