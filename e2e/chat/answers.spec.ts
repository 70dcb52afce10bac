import {
  answerEnded,
  expect,
  lastMessage,
  messages,
  openConversation,
  say,
  startNewChat,
  test,
  textBox,
  writeAnswers,
} from './fixtures'

const PARAGRAPH = `${'河水从雪山下来，一路向东。'.repeat(12)}\n\n`

test('an answer is followed until its reader scrolls up, and stops when it is told to', async ({ page }) => {
  const answers = await writeAnswers(page)
  await page.goto('/#/chat')
  await startNewChat(page)
  await say(page, '讲讲这条河')
  await answers.asked(1)
  const list = messages(page)
  const scrollTop = () => list.evaluate(element => element.scrollTop)
  const answerTop = () =>
    lastMessage(page).evaluate(
      row =>
        row.getBoundingClientRect().top - (row.closest('[role=region]')?.getBoundingClientRect().top ?? 0),
    )

  // The view goes along until the answer's first line has reached its top, and rests there.
  for (let piece = 0; piece < 12; piece++) await answers.write(PARAGRAPH)
  await answers.write('到这里是上游。')
  await expect(list.getByText('到这里是上游。')).toBeAttached()
  await expect.poll(answerTop).toBeLessThan(12)
  expect(await answerTop()).toBeGreaterThanOrEqual(0)
  const resting = await scrollTop()
  await answers.write('到这里是中游。')
  await expect(list.getByText('到这里是中游。')).toBeAttached()
  expect(await scrollTop()).toBe(resting)

  await list.hover()
  await page.mouse.wheel(0, -2000)
  await expect.poll(scrollTop).toBe(0)
  for (let piece = 0; piece < 6; piece++) await answers.write(PARAGRAPH)
  await answers.write('到这里是下游。')
  await expect(list.getByText('到这里是下游。')).toBeAttached()
  expect(await scrollTop()).toBe(0)

  await page.getByRole('button', { name: '停止生成' }).click()
  await expect(lastMessage(page).getByText('已停止')).toBeVisible()
  expect((await answers.turns()).map(({ isStopped }) => isStopped)).toEqual([true])
  await answers.write('这一句来晚了。')
  await answerEnded(page)
  await expect(list.getByText('到这里是下游。')).toBeAttached()
  await expect(list.getByText('这一句来晚了。')).toBeHidden()
  expect(await scrollTop()).toBe(0)
})

test('whoever goes back to the end stays with the last words, until a key turns the page back', async ({
  page,
}) => {
  const answers = await writeAnswers(page)
  await page.goto('/#/chat')
  await startNewChat(page)
  await say(page, '讲讲这条河')
  await answers.asked(1)
  const list = messages(page)
  for (let piece = 0; piece < 16; piece++) await answers.write(PARAGRAPH)
  await page.getByRole('button', { name: '回到底部' }).click()
  for (let piece = 0; piece < 16; piece++) await answers.write(PARAGRAPH)
  await answers.write('到这里是上游。')
  await expect(list.getByText('到这里是上游。')).toBeInViewport()
  await page.setViewportSize({ width: 1280, height: 500 })
  await answers.write(`${PARAGRAPH}到这里是中游。`)
  await expect(list.getByText('到这里是中游。')).toBeInViewport()

  await list.press('PageUp')
  await expect(list.getByText('到这里是中游。')).not.toBeInViewport()
  await answers.write(`\n\n${PARAGRAPH}到这里是下游。`)
  await expect(list.getByText('到这里是下游。')).toBeAttached()
  await expect(list.getByText('到这里是下游。')).not.toBeInViewport()
})

test('a conversation is shown at its end, also once its diagrams have taken their room', async ({ page }) => {
  await page.goto('/#/chat')
  await openConversation(page, '斜面受力分析图')
  // The diagrams' library is larger than the rest of the application: a busy machine takes its time to run it.
  await expect(lastMessage(page).getByText('代入并检查单位')).toBeAttached({ timeout: 45_000 })
  const distanceToEnd = () =>
    messages(page).evaluate(list => Math.round(list.scrollHeight - list.clientHeight - list.scrollTop))
  await expect.poll(distanceToEnd).toBe(0)

  // Whoever asks from far above is taken to their question.
  await messages(page).hover()
  await page.mouse.wheel(0, -5000)
  await expect.poll(distanceToEnd).toBeGreaterThan(500)
  await say(page, '换成 45° 呢')
  await expect(messages(page).getByText('换成 45° 呢')).toBeInViewport()
  await answerEnded(page)
  await expect(lastMessage(page).getByText('如果只有一天')).toBeInViewport()
})

test('a failed answer is asked for again as the very same request, so that it is paid for once', async ({
  page,
}) => {
  const answers = await writeAnswers(page)
  await page.goto('/#/chat')
  await startNewChat(page)
  await say(page, '钱塘江有多长？')
  await answers.asked(1)
  await answers.write('约')
  await answers.breakOff()
  await expect(messages(page).getByRole('alert')).toContainText('模型服务暂时不可用')

  // Another model by now: the retry still sends what was sent first.
  await page.getByRole('button', { name: /^当前模型/ }).click()
  await page
    .getByRole('dialog', { name: '选择模型' })
    .getByRole('button', { name: /^DeepSeek V3\.2/ })
    .click()
  await messages(page).getByRole('button', { name: '重试' }).click()
  await answers.asked(2)
  const [first, second] = await answers.turns()
  expect(second).toEqual(first)

  await answers.write('约 589 公里。')
  await answers.complete()
  await expect(messages(page).getByRole('article')).toHaveCount(2)
  await expect(lastMessage(page)).toContainText('约 589 公里。')
})

test('Enter that confirms a Chinese word never sends; the next one does', async ({ page }) => {
  const answers = await writeAnswers(page)
  await page.goto('/#/chat')
  await startNewChat(page)
  await textBox(page).focus()
  const keyboard = await page.context().newCDPSession(page)
  /** As an input method reports it: the key is its own, not the page's. */
  const confirmWord = async () => {
    const key = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 229 }
    await keyboard.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...key })
    await keyboard.send('Input.dispatchKeyEvent', { type: 'keyUp', ...key })
  }

  await keyboard.send('Input.imeSetComposition', { text: 'ni hao', selectionStart: 6, selectionEnd: 6 })
  await confirmWord()
  await keyboard.send('Input.insertText', { text: '你好' })
  // Safari ends the composition first and reports the key afterwards.
  await confirmWord()
  await expect(textBox(page)).toHaveValue('你好')
  expect(await answers.turns()).toEqual([])

  await textBox(page).press('Enter')
  await answers.asked(1)
  expect((await answers.turns())[0]?.request.content).toBe('你好')
})
