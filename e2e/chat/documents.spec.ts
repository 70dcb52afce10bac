import { readFile } from 'node:fs/promises'
import type { BrowserContext } from '@playwright/test'
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate'
import { expect, lastMessage, say, startNewChat, test, textBox, writeAnswers } from './fixtures'

const ANSWER = `## 三天行程

| 天 | 去处 | 花费 |
| --- | --- | --- |
| 1 | 西湖 | ¥120 |
| 2 | 龙井村 | ¥80 |

- 早点出门
- 带一件外套
`

test('an answer is taken away as Word, slides, Excel and Markdown', async ({ page }) => {
  const answers = await writeAnswers(page)
  await page.goto('/#/chat')
  await startNewChat(page)
  await say(page, '杭州三天怎么玩')
  await answers.asked(1)
  await answers.write(ANSWER)
  await answers.complete()
  await expect(lastMessage(page).getByRole('table')).toBeVisible()
  await lastMessage(page).getByRole('heading', { name: '三天行程' }).click()

  const take = async (entry: string) => {
    await lastMessage(page).getByRole('button', { name: '更多操作' }).click()
    const download = page.waitForEvent('download')
    await page.getByRole('menuitem', { name: entry }).click()
    const file = await download
    await expect(page.getByRole('dialog')).toBeHidden()
    return { name: file.suggestedFilename(), bytes: await readFile(await file.path()) }
  }
  /** What stands in the parts of an Office file whose names match. */
  const textOf = (bytes: Uint8Array, parts: RegExp) =>
    Object.entries(unzipSync(bytes))
      .filter(([name]) => parts.test(name))
      .map(([, part]) => strFromU8(part))
      .join('\n')

  const word = await take('导出 Word')
  expect(word.name).toBe('杭州三天怎么玩.docx')
  expect(textOf(word.bytes, /^word\/document\.xml$/)).toMatch(/三天行程.*<w:tbl>.*龙井村.*带一件外套/s)

  const slides = await take('导出 PPT')
  expect(slides.name).toBe('杭州三天怎么玩.pptx')
  expect(textOf(slides.bytes, /^ppt\/slides\/slide\d+\.xml$/)).toMatch(/龙井村/)

  const sheet = await take('导出 Excel')
  expect(sheet.name).toBe('杭州三天怎么玩.xlsx')
  expect(textOf(sheet.bytes, /^xl\/(sharedStrings|worksheets\/sheet1)\.xml$/)).toMatch(/龙井村/)

  const plain = await take('导出 Markdown')
  expect(plain.name).toBe('杭州三天怎么玩.md')
  expect(strFromU8(plain.bytes)).toBe(`# 杭州三天怎么玩\n\n${ANSWER}\n`)
})

/** "城市,人口\n杭州,1252" as spreadsheets in China save it. */
const GB18030_TABLE = Buffer.from('b3c7cad02cc8cbbfda0ababcd6dd2c31323532', 'hex')

const WORD_FILE = zipSync({
  '[Content_Types].xml': strToU8(
    '<?xml version="1.0"?><Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/word/document.xml" ContentType="application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml"/></Types>',
  ),
  '_rels/.rels': strToU8(
    '<?xml version="1.0"?><Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships"><Relationship Id="r1" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/officeDocument" Target="word/document.xml"/></Relationships>',
  ),
  'word/document.xml': strToU8(
    '<?xml version="1.0"?><w:document xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><w:body><w:p><w:r><w:t>合同一式两份 &amp; 附件</w:t></w:r></w:p></w:body></w:document>',
  ),
})

/** As a browser saves a page. */
async function printed(context: BrowserContext, text: string): Promise<Buffer> {
  const page = await context.newPage()
  await page.setContent(`<p>${text}</p>`)
  const file = await page.pdf()
  await page.close()
  return file
}

test('files from disk are read, and their text goes out with the question', async ({ page, context }) => {
  const report = await printed(context, '长江的水见涨，人<b>们</b>都来看')
  const answers = await writeAnswers(page)
  await page.goto('/#/chat')
  await startNewChat(page)
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: '添加图片、文件或链接' }).click()
  await page.getByRole('menuitem', { name: '文件' }).click()
  // On the page itself, a large workbook would stop everything.
  const reader = page.waitForEvent('worker', worker => worker.url().includes('officeWorker'))
  await (await chooser).setFiles([
    { name: '人口.csv', mimeType: 'text/csv', buffer: GB18030_TABLE },
    { name: '报告.pdf', mimeType: 'application/pdf', buffer: report },
    { name: '合同.docx', mimeType: '', buffer: Buffer.from(WORD_FILE) },
  ])
  const waiting = page.getByRole('list', { name: '待发送文件与链接' })
  for (const name of ['人口.csv', '报告.pdf', '合同.docx']) {
    await expect(waiting.getByRole('button', { name: `移除 ${name}` })).toBeVisible()
  }

  await reader

  await textBox(page).fill('三份材料各说了什么？')
  await textBox(page).press('Enter')
  await answers.asked(1)
  const files = (await answers.turns())[0]?.request.files ?? []
  expect(files.map(({ name }) => name)).toEqual(['人口.csv', '报告.pdf', '合同.docx'])
  expect(files[0]?.text).toContain('杭州,1252')
  expect(files[1]?.text).toBe('长江的水见涨，人们都来看')
  expect(files[2]?.text).toContain('合同一式两份 & 附件')
  await expect(lastMessage(page)).toBeVisible()
})
