import { answerEnded, expect, lastMessage, say, startNewChat, test, writeAnswers } from './chat/fixtures'

const PAGE = `<p id="heard">…</p>
<script>
  const reach = use => { try { return use() } catch { return 'nothing' } }
  heard.textContent = 'found ' + reach(() => parent.document.title) + ' and ' + reach(() => localStorage.length)
</script>`

const PICTURE =
  '<svg xmlns="http://www.w3.org/2000/svg" width="240" height="80"><rect width="9" height="9"/></svg>'
const DRAWING = `<svg viewBox="0 0 9 9"><image width="9" height="9" href="data:image/gif;base64,R0lGODlhAQABAAAAACw="
  style="mask: url(https://outside.example/your-words)"/></svg>`

test('a page that an answer holds runs in its preview and reaches nothing of the application', async ({
  page,
}) => {
  const answers = await writeAnswers(page)
  await page.goto('/#/chat')
  await startNewChat(page)
  await say(page, '写一个网页')
  await answers.asked(1)
  await answers.write(`\`\`\`html\n${PAGE}\n\`\`\`\n`)
  await answers.complete()
  await answerEnded(page)
  await lastMessage(page).getByRole('button', { name: '预览' }).click()
  await expect(page.frameLocator('iframe').getByText('found nothing and nothing')).toBeVisible()
})

test('a picture from elsewhere comes when it is asked for, and by no other way', async ({
  page,
  context,
}) => {
  const asked: string[] = []
  await context.route('https://outside.example/**', route => {
    asked.push(new URL(route.request().url()).pathname)
    return route.fulfill({ contentType: 'image/svg+xml', body: PICTURE })
  })
  const answers = await writeAnswers(page)
  await page.goto('/#/chat')
  await startNewChat(page)
  await say(page, '找一张图')
  await answers.asked(1)
  await answers.write(`[![河](https://outside.example/river)](https://outside.example/page)\n\n${DRAWING}`)
  await answers.complete()
  await answerEnded(page)
  await expect(lastMessage(page).getByRole('button', { name: '点击放大图表' }).locator('image')).toBeVisible()
  expect(asked).toEqual([])

  await lastMessage(page).getByRole('button', { name: '显示来自 outside.example 的图片' }).click()
  const frame = lastMessage(page).getByTitle('河')
  await expect.poll(() => frame.boundingBox()).toMatchObject({ width: 240, height: 80 })
  expect(asked).toEqual(['/river'])
})

test('the page keeps pictures and scripts of answers out where no server sends a policy, as in the phone shell', async ({
  page,
}) => {
  await page.route('/', async route => {
    const response = await route.fetch()
    const { 'content-security-policy': _, ...headers } = response.headers()
    await route.fulfill({ response, headers })
  })
  await page.route('https://outside.example/**', route =>
    route.fulfill({ contentType: 'image/svg+xml', body: PICTURE }),
  )
  await page.goto('/')
  const outcomes = ['icons/icon.svg', 'https://outside.example/your-words'].map(address =>
    page.evaluate(
      address =>
        new Promise(resolve => {
          const picture = new Image()
          picture.onload = () => resolve('shown')
          picture.onerror = () => resolve('refused')
          picture.src = address
        }),
      address,
    ),
  )
  expect(await Promise.all(outcomes)).toEqual(['shown', 'refused'])

  const title = await page.evaluate(() => {
    document.body.insertAdjacentHTML('beforeend', '<b onclick="document.title = \'taken over\'"></b>')
    document.querySelector<HTMLElement>('b[onclick]')?.click()
    return document.title
  })
  expect(title).not.toBe('taken over')
})

test('the page of previews belongs to nobody, also when it is opened by itself', async ({ page }) => {
  await page.goto('/preview.html')
  expect(await page.evaluate(() => window.origin)).toBe('null')
})

const OUTSIDE = 'https://outside.example/your-words'
const DIAGRAMS = {
  'words in a table': `graph TD\nA["<table background='${OUTSIDE}'><tr><td>words</table>"]-->B`,
  'words with a style': `graph TD\nA["<i style='background: url&lpar;${OUTSIDE})'>words</i>"]-->B`,
  'letters as numbers': `classDiagram\nclass A\nstyle A background:\\75 rl(${OUTSIDE})`,
  'letters with a backslash': `classDiagram\nclass A\nstyle A background:u\\rl(${OUTSIDE})`,
  'settings within a word': `stateDiagram-v2\n[*]-->A\nclassDef x background:u%%{x}%%rl(${OUTSIDE})\nclass A x`,
  'settings with escapes': `%%{init: {"sankey": {"linkColor": "\\u0075rl(${OUTSIDE}#x)"}}}%%\nsankey-beta\n\na,b,10`,
}

test('a diagram sends nothing elsewhere, however it spells an address', async ({ page }) => {
  const asked: string[] = []
  await page.route('https://outside.example/**', route => {
    asked.push(route.request().url())
    return route.abort()
  })
  const answers = await writeAnswers(page)
  await page.goto('/#/chat')
  await startNewChat(page)
  for (const [index, [name, source]] of Object.entries(DIAGRAMS).entries()) {
    await say(page, name)
    await answers.asked(index + 1)
    await answers.write(`\`\`\`mermaid\n${source}\n\`\`\`\n`)
    await answers.complete()
    await answerEnded(page)
    await expect(lastMessage(page).getByRole('button', { name: '点击放大图表' }).locator('svg')).toBeVisible()
    expect(asked, name).toEqual([])
  }
})
