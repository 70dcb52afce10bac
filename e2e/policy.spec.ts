import { answerEnded, expect, lastMessage, say, startNewChat, test, writeAnswers } from './chat/fixtures'

const PAGE = `<p id="heard">…</p>
<script>
  const reach = use => { try { return use() } catch { return 'nothing' } }
  heard.textContent = 'found ' + reach(() => parent.document.title) + ' and ' + reach(() => localStorage.length)
</script>`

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

test('the page of previews belongs to nobody, also when it is opened by itself', async ({ page }) => {
  await page.goto('/preview.html')
  expect(await page.evaluate(() => window.origin)).toBe('null')
})
