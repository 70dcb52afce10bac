// Sizes and speeds that users feel, measured on the finished builds in a real browser.
import { spawn } from 'node:child_process'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { chromium } from '@playwright/test'
import { preview } from 'vite'
import { measureConsole } from './bench/console.mjs'
import { buildStreamPage, measureStreaming } from './bench/stream.mjs'
import { measureUpdates } from './bench/updates.mjs'

const LIVE = '.cache/live'
const STREAM = '.cache/stream'
const DEMO_PORT = 4620
const LIVE_PORT = 4621

const MEANINGS = {
  signInKb: 'scripts and styles that the sign-in form needs, compressed, in kB',
  chatKb: 'the same for an empty chat',
  updateMs: 'work of the main thread for a further piece of an answer of 30,000 characters, in ms',
  streamGrowth: 'the last hundred pieces of a long answer against its first hundred',
  longestPieceMs: 'the longest that one piece of an answer kept the page busy, in ms',
  answerMb: 'memory that a streamed answer of 200,000 characters takes, in MB',
  usersMs:
    'the longest that 2,000 users, filtered, scrolled and resized, kept a slow machine busy at once (0: below 50 ms)',
  modelsMs: 'the same for 1,000 models, folded and unfolded',
}

const kB = bytes => Math.round(bytes / 100) / 10
const compressed = file => gzipSync(readFileSync(file)).length

printChunks(LIVE)
const browser = await chromium.launch({ executablePath: process.env.QC_CHROMIUM })
const { answer, ...streaming } = await timeStreaming()
const figures = { ...(await measureLivePage(answer)), ...streaming }
await browser.close()
for (const [name, meaning] of Object.entries(MEANINGS)) console.log(`${name.padEnd(15)} ${meaning}`)
console.log(JSON.stringify(figures))
process.exit(0)

function printChunks(folder) {
  const chunks = readdirSync(join(folder, 'assets'))
    .filter(name => /\.(js|css)$/.test(name))
    .map(name => ({ name, size: compressed(join(folder, 'assets', name)) }))
    .sort((a, b) => b.size - a.size)
  for (const { name, size } of chunks) console.log(`${String(kB(size)).padStart(7)} kB  ${name}`)
}

/** What a first visit fetches before it can begin, and what long answers and lists cost the page. */
async function measureLivePage(answer) {
  const server = spawn(process.execPath, ['e2e/server/start.mjs', String(DEMO_PORT), String(LIVE_PORT)])
  // Also when a measurement breaks off: the next run would measure this build.
  process.once('exit', () => server.kill())
  const base = `http://localhost:${LIVE_PORT}`
  await untilServed(base)
  const context = await browser.newContext({ locale: 'zh-CN' })
  // What a page needs, without what it fetches ahead in its idle moments.
  await context.addInitScript(() => {
    window.requestIdleCallback = () => 0
  })

  const signIn = await context.newPage()
  const signInFiles = filesOf(signIn)
  await signIn.goto(`${base}/#/login`)
  const button = signIn.getByRole('button', { name: '登录', exact: true })
  await button.waitFor()
  const signInKb = weightOf(signInFiles)

  await signIn.getByLabel('账号', { exact: true }).fill('linzhou@example.com')
  await signIn.getByLabel('密码', { exact: true }).fill('a-long-password')
  await button.click()
  await signIn.getByRole('button', { name: '我知道了' }).click()
  await signIn.getByRole('button', { name: '跳过', exact: true }).click()
  // A new chat, because an open one shows answers, and with them the renderer.
  await signIn.getByRole('button', { name: /^新对话/ }).click()
  await signIn.getByText('对答如流').waitFor()

  const chat = await context.newPage()
  const chatFiles = filesOf(chat)
  await chat.goto(`${base}/#/chat`)
  await chat.getByText('对答如流').waitFor()
  const chatKb = weightOf(chatFiles)
  const updateMs = await measureUpdates(chat, answer)

  await context.close()
  const consoleFigures = await measureConsole(browser, `http://localhost:${DEMO_PORT}`)
  return { signInKb, chatKb, updateMs, ...consoleFigures }
}

function filesOf(page) {
  const files = new Set()
  page.on('request', request => {
    const { pathname } = new URL(request.url())
    if (/\.(js|css)$/.test(pathname)) files.add(pathname)
  })
  return files
}

function weightOf(files) {
  return kB([...files].reduce((sum, file) => sum + compressed(join(LIVE, file)), 0))
}

async function untilServed(url) {
  for (let tries = 0; tries < 100; tries += 1) {
    if (
      await fetch(url).then(
        () => true,
        () => false,
      )
    )
      return
    await new Promise(resolve => setTimeout(resolve, 200))
  }
  throw new Error(`Nothing answers at ${url}`)
}

async function timeStreaming() {
  await buildStreamPage(STREAM)
  const server = await preview({ build: { outDir: STREAM }, preview: { port: 0 }, logLevel: 'silent' })
  const page = await browser.newPage()
  const figures = await measureStreaming(page, server.resolvedUrls.local[0])
  return { ...figures, answer: await page.evaluate(() => window.bench.longAnswer(30_000)) }
}
