import { randomUUID } from 'node:crypto'

/** A phone of some years on a weak line. */
const SLOWED = 4
const LINE = {
  offline: false,
  latency: 100,
  downloadThroughput: 1_600_000 / 8,
  uploadThroughput: 750_000 / 8,
}
const VISITS = 5

const ACCOUNT = 'input[autocomplete="username"]'
const MESSAGE = '.qc-composer-input:enabled'

/**
 * What it takes until one can type, with nothing in the browser's cache: for newcomers, who get the sign-in form,
 * and for those who have signed in here and come back to an empty chat. The state is that of their browser.
 */
export async function measureStarts(browser, build) {
  const visit = options => openPage(browser, build, options)

  const newcomer = await visit({ field: ACCOUNT })
  const english = await visit({ field: ACCOUNT, address: '/?lang=en' })
  let state = await stateAfterSignIn(browser, build.url)
  const returning = await visit({ field: MESSAGE, state })
  state = returning.state

  const newcomerMs = []
  const returnMs = []
  for (let count = 0; count < VISITS; count++) {
    newcomerMs.push((await visit({ field: ACCOUNT, isSlow: true })).ms)
    const back = await visit({ field: MESSAGE, state, isSlow: true })
    returnMs.push(back.ms)
    state = back.state
  }
  return {
    state,
    newcomerMs: median(newcomerMs),
    returnMs: median(returnMs),
    signInKb: kB(newcomer.bytes),
    chatKb: kB(returning.bytes),
    englishKb: kB(english.bytes - newcomer.bytes),
  }
}

const median = values => Math.round(values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)])
const kB = bytes => Math.round(bytes / 100) / 10

/** Opens the application in a browser of its own, and answers once its field can be typed in. */
async function openPage(browser, build, { field, address = '/', state, isSlow = false }) {
  const context = await browser.newContext({ locale: 'zh-CN', storageState: state })
  if (!state) await context.addCookies([{ name: 'qc_case', value: randomUUID(), url: build.url }])
  const page = await context.newPage()
  await page.addInitScript(noteReadiness, field)
  const files = new Set()
  if (isSlow) await slowDown(page)
  // What a page fetches ahead in its idle moments is no part of its weight.
  else await page.addInitScript(() => Object.assign(window, { requestIdleCallback: () => 0 }))
  page.on('request', request => files.add(new URL(request.url()).pathname))

  await page.goto(`${build.url}${address}`, { waitUntil: 'commit' })
  const ms = await (await page.waitForFunction(() => window.readyAt)).jsonValue()
  const needed = [...files].filter(path => /\.(js|css)$/.test(path))
  const bytes = needed.reduce((sum, path) => sum + build.weightOf(path), 0)
  // The profile is read after a renewed sign-in, whose cookie the next visit needs.
  await page.waitForLoadState('networkidle')
  const after = await context.storageState({ indexedDB: true })
  await context.close()
  return { ms, bytes, state: after }
}

async function slowDown(page) {
  const client = await page.context().newCDPSession(page)
  await client.send('Network.enable')
  await client.send('Network.emulateNetworkConditions', LINE)
  await client.send('Emulation.setCPUThrottlingRate', { rate: SLOWED })
}

/** Runs in the page: notes when the field has been painted and the page has time for a key. */
function noteReadiness(field) {
  const look = () => {
    const isShown = document.querySelector(field)?.getClientRects().length > 0
    requestAnimationFrame(
      isShown ? () => setTimeout(() => Object.assign(window, { readyAt: performance.now() })) : look,
    )
  }
  requestAnimationFrame(look)
}

/** What the browser keeps of somebody who has signed in, seen the introductions and begun a new chat. */
async function stateAfterSignIn(browser, url) {
  const context = await browser.newContext({ locale: 'zh-CN' })
  await context.addCookies([{ name: 'qc_case', value: randomUUID(), url }])
  const page = await context.newPage()
  await page.goto(url)
  await page.getByLabel('账号', { exact: true }).fill('linzhou@example.com')
  await page.getByLabel('密码', { exact: true }).fill('a-long-password')
  await page.getByRole('button', { name: '登录', exact: true }).click()
  await page.getByRole('button', { name: '我知道了' }).click()
  await page.getByRole('button', { name: '跳过', exact: true }).click()
  await page.getByRole('button', { name: /^新对话/ }).click()
  await page.getByText('对答如流').waitFor()
  // The chat keeps its copy for the next visit when it is left.
  await page.evaluate(() => location.assign('#/me'))
  await page.waitForLoadState('networkidle')
  const state = await context.storageState({ indexedDB: true })
  await context.close()
  return state
}
