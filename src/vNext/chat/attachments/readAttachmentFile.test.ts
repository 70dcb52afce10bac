import { CFB, utils, write } from '@e965/xlsx'
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { describe, expect, it } from 'vitest'
import { checkZipArchive, unpackArchive } from './archive'
import { canUploadDocumentFile, documentKind, shortFileName } from './documentKind'
import { truncateExtractedText } from './extractedText'
import { slideXmlText, wordXmlText } from './officeXml'
import { readAttachmentFile } from './readAttachmentFile'

const ARCHIVE_REFUSAL = '压缩文件结构异常或解压后过大，已停止读取'

const textOf = async (name: string, ...parts: BlobPart[]) =>
  (await readAttachmentFile(new File(parts, name))).text

const zip = (parts: Record<string, string>) =>
  new Uint8Array(
    zipSync(Object.fromEntries(Object.entries(parts).map(([path, text]) => [path, strToU8(text)]))),
  )

const workbook = (sheets: Record<string, unknown[][]>, bookType: 'xlsx' | 'biff8' = 'xlsx') => {
  const book = utils.book_new()
  for (const [name, rows] of Object.entries(sheets)) {
    utils.book_append_sheet(book, utils.aoa_to_sheet(rows), name)
  }
  return new Uint8Array(write(book, { type: 'array', bookType }))
}

/** Written before any is read: the library keeps the formats of the last old workbook. */
const WITH_TIME = workbook({ 甲: [[{ t: 'n', v: 45366.5, z: 'm/d/yy h:mm' }]] }, 'biff8')

describe('readAttachmentFile', () => {
  it.each([
    ['report.DOC', '老版 .doc 格式无法解析，请先用 Office/WPS 另存为 .docx 再上传'],
    ['README', '暂不支持这种文件（.readme）'],
    ['empty.txt', '「empty.txt」没有可提取的文字'],
    ['broken.docx', ARCHIVE_REFUSAL],
  ])('tells why %s cannot be read', async (name, message) => {
    await expect(textOf(name, ' ')).rejects.toThrow(message)
  })

  it('tells that a damaged file failed, whatever its reader says', async () => {
    const message = '读取「a.docx」失败，请换一个文件试试'
    await expect(textOf('a.docx', zip({ 'readme.txt': 'x' }))).rejects.toThrow(message)
  })

  it('tells that a file has a password', async () => {
    // Office programs put it into a container of the old formats.
    const container = CFB.utils.cfb_new()
    CFB.utils.cfb_add(container, 'EncryptedPackage', [1])
    await expect(textOf('a.docx', CFB.write(container, { type: 'array' }))).rejects.toThrow(
      '「a.docx」设有密码，请去掉密码后再上传',
    )
  })

  it('leaves out the characters that databases refuse', async () => {
    expect(await textOf('a.txt', '甲\0乙')).toBe('甲乙')
    await expect(textOf('a.txt', '\0 \0')).rejects.toThrow('没有可提取的文字')
  })

  it('refuses a file over 10 MB unread', async () => {
    await expect(textOf('big.txt', new Uint8Array(10 * 1024 * 1024 + 1))).rejects.toThrow('超过 10 MB')
  })

  it.each([
    ['UTF-8', new TextEncoder().encode('编号,名称\n007,"甲, 乙"\n1,2024/1/5')],
    ['UTF-8 with a mark', new TextEncoder().encode('\ufeff编号,名称\n007,"甲, 乙"\n1,2024/1/5')],
    // "编号,名称" and "甲, 乙" in GB18030.
    [
      'GB18030',
      Uint8Array.from([
        ...[0xb1, 0xe0, 0xba, 0xc5, 0x2c, 0xc3, 0xfb, 0xb3, 0xc6, 0x0a],
        ...strToU8('007,"'),
        ...[0xbc, 0xd7, 0x2c, 0x20, 0xd2, 0xd2],
        ...strToU8('"\n1,2024/1/5'),
      ]),
    ],
  ])('keeps the values of a %s table as written', async (_, bytes) => {
    expect(await textOf('a.csv', bytes)).toBe('编号,名称\n007,"甲, 乙"\n1,2024/1/5')
  })

  it('names the sheets of a workbook that has several, and leaves out empty ones', async () => {
    expect(await textOf('a.xlsx', workbook({ 一月: [['a', 1]] }))).toBe('a,1')
    const several = { 一月: [['a', 0.5]], 空: [], 二月: [['他说"好"', null, 'b']] }
    expect(await textOf('a.xlsx', workbook(several))).toBe('# 一月\na,0.5\n\n# 二月\n"他说""好""",,b')
    expect(await textOf('a.xls', workbook(several, 'biff8'))).toContain('# 二月\n"他说""好""",,b')
  })

  it.each(['TABLE_NAME,b\n1,2', 'PK,b\n1,2', 'ID;b'])('takes the table "%s" for one', async text => {
    expect(await textOf('a.csv', text)).toBe(text.replace(';', ','))
  })

  it('reads as much of a large workbook as is kept, and all of a smaller one', async () => {
    const rows = (count: number, text: string) => Array.from({ length: count }, (_, row) => [row, text])
    const short = await textOf('a.xlsx', workbook({ 甲: rows(3000, '字'), 乙: [['完']] }))
    expect(short).toMatch(/\n2999,字\n\n# 乙\n完$/)
    const long = rows(10_001, '字'.repeat(60))
    const text = await textOf('a.xlsx', workbook({ 甲: long.slice(1), 乙: [['完']] }))
    expect(text).toHaveLength(200_000)
    await expect(textOf('a.xlsx', workbook({ 甲: long }))).rejects.toThrow('超过 10000 行')
  })

  it('reads emoji that other programs write as numbers', async () => {
    const parts = unzipSync(workbook({ 甲: [['x#y']] }))
    const numbered = Object.entries(parts).map(([path, part]) => {
      return [path, strToU8(strFromU8(part).replace('x#y', '&#128512;&#x1F600;'))]
    })
    expect(await textOf('a.xlsx', new Uint8Array(zipSync(Object.fromEntries(numbered))))).toBe('😀😀')
  })

  it('reads ten thousand rows and no more', async () => {
    const rows = Array.from({ length: 10_001 }, (_, index) => [index])
    expect(await textOf('a.xlsx', workbook({ 表: rows.slice(1) }))).toMatch(/\n10000$/)
    const message = '工作表「表」超过 10000 行，请拆分文件后再上传'
    await expect(textOf('a.xlsx', workbook({ 表: rows }))).rejects.toThrow(message)
    await expect(textOf('a.csv', rows.join('\n'))).rejects.toThrow('超过 10000 行')
  })

  it('does not count the empty rows that a sheet ends with', async () => {
    const rows = Array.from({ length: 500 }, (_, row) => [row])
    const formatted = Object.entries(unzipSync(workbook({ 甲: rows }))).map(([path, part]) => {
      const xml = strFromU8(part)
        .replace(/<dimension.*?>/, '<dimension ref="A1:B1048576"/>')
        .replace('</sheetData>', '<row r="1048576"><c r="B1048576" s="0"/></row></sheetData>')
        .replace(
          '</worksheet>',
          '<hyperlinks><hyperlink ref="B1:B1048576" location="A1"/></hyperlinks></worksheet>',
        )
      return [path, strToU8(xml)]
    })
    expect(await textOf('a.xlsx', zipSync(Object.fromEntries(formatted)))).toMatch(/\n499$/)
  })

  it.each([
    ['yyyy年m月d日', '2024年3月15日'],
    // As some programs write quotes.
    ['yyyy&#34;年&#34;m&#34;月&#34;d&#34;日&#34;', '2024年3月15日'],
    ['dd.mm.yyyy', '15.03.2024'],
    ['#,##0 руб.', '"45,366 руб."'],
    ['0!.0,万', '45366'],
    ['0 m²', '45366'],
    ['number 31', '2024年3月15日', 31],
    ['number 22', '2024-03-15 0:00', 22],
  ])('shows a cell of the format %s as %s', async (format, shown, number = 170) => {
    const changed = Object.entries(unzipSync(workbook({ 甲: [['入职', 45366]] }))).map(
      ([path, part]): [string, Uint8Array] => {
        const xml = strFromU8(part)
          .replace(/<cellXfs.*<\/cellXfs>/, `<cellXfs><xf numFmtId="0"/><xf numFmtId="${number}"/></cellXfs>`)
          .replace(/(<styleSheet[^>]*>)/, '$1<numFmts><numFmt numFmtId="170" formatCode="FORMAT"/></numFmts>')
          .replace('FORMAT', format)
          .replace(/<c r="B/g, '<c s="1" r="B')
        return [path, strToU8(xml)]
      },
    )
    expect(await textOf('a.xlsx', zipSync(Object.fromEntries(changed)))).toBe(`入职,${shown}`)
    // Some programs put a prefix before the name of each tag.
    const prefixed = changed.map(([path, part]) => {
      const isStyles = path === 'xl/styles.xml'
      return [path, isStyles ? strToU8(strFromU8(part).replace(/<(\/?)(?=\w)/g, '<$1x:')) : part]
    })
    expect(await textOf('a.xlsx', zipSync(Object.fromEntries(prefixed)))).toBe(`入职,${shown}`)
  })

  it('shows a date with its time in an old workbook', async () => {
    expect(await textOf('a.xls', WITH_TIME)).toBe('2024-03-15 12:00')
  })

  it('numbers slides by their place, empty ones included', async () => {
    const slide = (text: string) => `<p:sld><a:p><a:r><a:t>${text}</a:t></a:r></a:p></p:sld>`
    const deck = zip({
      'ppt/slides/slide10.xml': slide('十'),
      'ppt/slides/slide2.xml': slide('二'),
      'ppt/slides/slide1.xml': slide(''),
      'ppt/slides/_rels/slide1.xml.rels': slide('不是'),
      'ppt/slides/_rels/slide2.xml.rels': '<Relationship Target="../diagrams/data3.xml"/>',
      'ppt/diagrams/data3.xml': slide('图'),
    })
    expect(await textOf('a.pptx', deck)).toBe('【第 2 页】\n二\n图\n\n【第 3 页】\n十')
  })

  it('reads the visible text of a Word file', async () => {
    const p = (text: string) => `<w:p w:rsidR="1"><w:r><w:t xml:space="preserve">${text}</w:t></w:r></w:p>`
    const cell = (text: string) => `<w:tc><w:tcPr/>${p(text)}</w:tc>`
    const body = [
      '<w:p><w:pPr><w:tabs><w:tab w:val="left" w:pos="420"/></w:tabs></w:pPr><w:r><w:t>甲</w:t><w:tab/><w:t>乙</w:t></w:r></w:p>',
      '<w:moveFrom w:id="1"><w:r><w:t>旧</w:t></w:r></w:moveFrom><w:p/>',
      `<w:tbl><w:tr>${cell('1')}${cell('')}${cell('3 &amp;lt; 4')}</w:tr><w:tr>${cell('5')}</w:tr></w:tbl>`,
      '<w:p><w:sym w:font="Wingdings 2" w:char="0052"/><w:t>5</w:t><w:sym w:font="Symbol" w:char="F02D"/><w:t>1</w:t></w:p>',
      '<w:p><w16se:symEx w16se:font="Segoe UI Emoji" w16se:char="1F60A"/></w:p>',
      '<w:p><w:checkBox><w:default w:val="0"/><w:checked/></w:checkBox><w:t>是</w:t></w:p>',
    ]
    const file = zip({
      '_rels/.rels': '<Relationship Type="http://x/officeDocument" Target="/word/document2.xml"/>',
      'word/document2.xml': body.join(''),
    })
    expect(await textOf('a.docx', file)).toBe('甲\t乙\n\n1\t\t3 &lt; 4\n5\n\n☑5−1\n\n😊\n\n☑是')
  })
})

describe('what Word adds to the text by itself', () => {
  const p = (text: string, format = '') => `<w:p><w:pPr>${format}</w:pPr><w:r><w:t>${text}</w:t></w:r></w:p>`
  const inList = (level: number, list = 7) =>
    `<w:numPr><w:ilvl w:val="${level}"/><w:numId w:val="${list}"/></w:numPr>`
  const level = (at: number, format: string, text: string, more = '') =>
    `<w:lvl w:ilvl="${at}"><w:start w:val="1"/><w:numFmt w:val="${format}"/>${more}<w:lvlText w:val="${text}"/></w:lvl>`
  const read = (levels: string[], paragraphs: string[], parts: Record<string, string> = {}) => {
    const list = `<w:abstractNum w:abstractNumId="0">${levels.join('')}</w:abstractNum>`
    const num = (id: number, more = '') =>
      `<w:num w:numId="${id}"><w:abstractNumId w:val="0"/>${more}</w:num>`
    const restart = (at: number) =>
      `<w:lvlOverride w:ilvl="${at}"><w:startOverride w:val="1"/></w:lvlOverride>`
    const numbering = list + num(7) + num(8, restart(0) + restart(1))
    const files = { 'word/numbering.xml': numbering, 'word/document.xml': paragraphs.join(''), ...parts }
    return textOf('a.docx', zip(files))
  }

  it('reads the numbers of lists, and the footnotes', async () => {
    const levels = [level(0, 'chineseCounting', '第%1条'), level(1, 'decimal', '%2)')]
    const note = '<w:footnoteReference w:id="2"/>'
    const last = `<w:p><w:pPr><w:pStyle w:val="b"/></w:pPr><w:r><w:t>丁</w:t>${note}${note}</w:r></w:p>`
    const text = await read(levels, [p('甲', inList(0)), p('乙', inList(1)), p('丙', inList(1)), last], {
      'word/styles.xml': `<w:style w:styleId="a"><w:pPr>${inList(0)}</w:pPr></w:style><w:style w:styleId="b"><w:basedOn w:val="a"/></w:style>`,
      'word/footnotes.xml': `<w:footnote w:id="2">${p('注')}</w:footnote>`,
    })
    expect(text).toBe('第一条 甲\n\n1) 乙\n\n2) 丙\n\n第二条 丁[^1][^1]\n\n[^1]: 注')
  })

  it('counts sections in digits, and articles through all chapters', async () => {
    const levels = [
      level(0, 'chineseCounting', '第%1章'),
      level(1, 'decimal', '%1.%2', '<w:isLgl/>'),
      level(2, 'decimal', '第%3条', '<w:lvlRestart w:val="0"/>'),
    ]
    const styles =
      '<w:style w:styleId="a"><w:numId w:val="7"/></w:style><w:style w:styleId="b"><w:basedOn w:val="a"/><w:ilvl w:val="1"/></w:style>'
    const styled = (style: string) => p('节', `<w:pStyle w:val="${style}"/>`)
    const chapter = [styled('a'), styled('b'), p('文', inList(2))]
    const text = await read(levels, [...chapter, ...chapter], { 'word/styles.xml': styles })
    expect(text.split('\n\n')).toEqual(['第一章 节', '1.1 节', '第1条 文', '第二章 节', '2.1 节', '第2条 文'])
  })

  it('writes no number where none shows, and reads files whose lists make no sense', async () => {
    const odd = level(2, 'lowerLetter', '%3)').replace('w:val="1"', 'w:val="-30"')
    const levels = [level(0, 'none', '%1'), odd]
    const text = await read(levels, [p('甲', inList(0)), p('乙', inList(1)), p('丙', inList(2))])
    expect(text).toBe('甲\n\n乙\n\n0) 丙')
  })

  it('begins a pasted list anew, but not the one around it', async () => {
    const levels = [level(0, 'decimal', '%1.'), level(1, 'decimal', '%1.%2')]
    const places = [inList(0), inList(0), inList(1), inList(1, 8), inList(0)]
    const paragraphs = places.map(place => p('文', place))
    const text = await read(levels, paragraphs)
    expect(text.split('\n\n')).toEqual(['1. 文', '2. 文', '2.1 文', '2.1 文', '3. 文'])
  })

  it('counts no paragraph that is deleted or only ends a section, and leaves the number before the text that a box hangs in', async () => {
    const mark = '<w:del w:id="1" w:author="x"/>'
    const deleted = `<w:p><w:pPr>${inList(0)}<w:rPr>${mark}</w:rPr></w:pPr><w:del w:id="2" w:author="x"><w:tab/></w:del></w:p>`
    const end = `<w:p><w:pPr>${inList(0)}<w:sectPr><w:cols/></w:sectPr></w:pPr><w:bookmarkEnd w:id="3"/></w:p>`
    const box = `<w:r><w:txbxContent>${p('框')}</w:txbxContent></w:r>`
    const around = p('丙', inList(0)).replace('</w:pPr>', `</w:pPr>${box}`)
    const text = await read([level(0, 'decimal', '%1.')], [p('甲', inList(0)), deleted, end, around])
    expect(text).toBe('1. 甲\n\n框\n\n2. 丙')
  })
})

describe('office archives', () => {
  const MB = 1024 * 1024

  it('refuses too many entries, and what unpacks into too much', () => {
    const many = Array.from({ length: 2001 }, (_, index) => [String(index), new Uint8Array()] as const)
    expect(() => checkZipArchive(zipSync(Object.fromEntries(many.slice(1))))).not.toThrow()
    expect(() => checkZipArchive(zipSync(Object.fromEntries(many)))).toThrow(ARCHIVE_REFUSAL)
    const large = (path: string) => zipSync({ [path]: new Uint8Array(21 * MB) }, { level: 0 })
    expect(() => checkZipArchive(large('word/document.xml'))).toThrow(ARCHIVE_REFUSAL)
    expect(() => checkZipArchive(large('word/media/a.emf'))).not.toThrow()
    expect(() => checkZipArchive(large('xl/pivotCache/pivotCacheRecords1.xml'))).not.toThrow()
    expect(() => checkZipArchive(new Uint8Array(21))).toThrow(ARCHIVE_REFUSAL)
  })

  it('unpacks no more than the directory announces', async () => {
    const archive = zipSync({ liar: new Uint8Array(8 * MB) })
    const view = new DataView(archive.buffer)
    const directory = view.getUint32(archive.length - 22 + 16, true)
    view.setUint32(directory + 24, 1000, true)
    expect(() => checkZipArchive(archive)).not.toThrow()
    await expect(unpackArchive(archive)).rejects.toThrow(ARCHIVE_REFUSAL)
    // As if many entries shared one part that is not packed.
    view.setUint32(directory + 20, 51 * MB, true)
    expect(() => checkZipArchive(archive)).toThrow(ARCHIVE_REFUSAL)
  })

  it('checks a workbook that calls itself .xls, too', async () => {
    const bomb = zipSync({ 'xl/workbook.xml': new Uint8Array(21 * MB) })
    await expect(textOf('a.xls', new Uint8Array(bomb))).rejects.toThrow(ARCHIVE_REFUSAL)
  })

  it.each(['Index.zip', 'a/Ind\0ex.zip'])('unpacks no archive "%s" within a workbook', async name => {
    const around = zipSync({ [name]: workbook({ 甲: [['字']] }) })
    await expect(textOf('a.xlsx', around)).rejects.toThrow('读取「a.xlsx」失败')
  })
})

it('decodes the entities of a slide once', () => {
  expect(slideXmlText('<a:p><a:t>a &amp;lt; </a:t><a:t>&quot;b&quot;</a:t></a:p><a:p></a:p>')).toBe(
    'a &lt; "b"',
  )
})

it('gives up at once on tags that never end', () => {
  expect(slideXmlText('<a:t '.repeat(200_000))).toBe('')
  expect(wordXmlText('<w:t <w:p '.repeat(200_000))).toBe('')
})

it('cuts long texts to the limit, never through an emoji', () => {
  const cut = truncateExtractedText('字'.repeat(300_000))
  expect(cut).toHaveLength(200_000)
  expect(cut).toMatch(/\n…（内容过长，已截断）$/)
  expect(truncateExtractedText('😀'.repeat(20), 20)).toMatch(/^(😀)+\n…/u)
})

it('keeps a long file name from filling a sentence', () => {
  expect(shortFileName('季度报告.docx')).toBe('季度报告.docx')
  const long = `😀${'年度经营分析与下一年度预算'.repeat(9)}（终稿2）.docx`
  expect(shortFileName(long)).toBe('😀年度经营分析与下一年度预算年度经营…预算（终稿2）.docx')
})

it.each([
  ['a.b.MARKDOWN', 'text', false],
  ['a.XLS', 'sheet', false],
  ['a.Pdf', 'pdf', true],
  ['pdf', 'unsupported', false],
])('%s is of the kind %s, its source uploaded: %s', (name, kind, isUploaded) => {
  expect([documentKind(name), canUploadDocumentFile(name, 1)]).toEqual([kind, isUploaded])
  expect(canUploadDocumentFile(name, 0)).toBe(false)
})
