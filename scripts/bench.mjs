// Sizes and speeds that users feel, measured on the finished builds in a real browser.
import { spawn } from 'node:child_process'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress } from 'node:zlib'
import { chromium } from '@playwright/test'
import { preview } from 'vite'
import { measureConsole } from './bench/console.mjs'
import { serveBuild } from './bench/servedBuild.mjs'
import { measureStarts } from './bench/starts.mjs'
import { buildStreamPage, measureStreaming } from './bench/stream.mjs'
import { measureUpdates } from './bench/updates.mjs'

const LIVE = '.cache/live'
const STREAM = '.cache/stream'
const DEMO_PORT = 4620
const LIVE_PORT = 4621

const MEANINGS = {
  newcomerMs:
    'until a newcomer can type in the sign-in form: 1.6 Mbit/s, 100 ms, a processor slowed four times, no cache',
  returnMs: 'the same until somebody who comes back can type in an empty chat',
  signInKb: 'scripts and styles that the sign-in form needs, compressed as they are served, in kB',
  chatKb: 'the same for an empty chat',
  englishKb: 'what the sign-in form needs besides in English',
  updateMs: 'work of the main thread for a further piece of an answer of 30,000 characters, in ms',
  streamGrowth: 'the last hundred pieces of a long answer against its first hundred',
  longestPieceMs: 'the longest that one piece of an answer kept the page busy, in ms',
  answerMb: 'memory that a streamed answer of 200,000 characters takes, in MB',
  usersMs:
    'the longest that 2,000 users, filtered, scrolled and resized, kept a slow machine busy at once (0: below 50 ms)',
  modelsMs: 'the same for 1,000 models, folded and unfolded',
}

const kB = bytes => Math.round(bytes / 100) / 10
const compress = promisify(brotliCompress)

await printChunks(LIVE)
const browser = await chromium.launch({ executablePath: process.env.QC_CHROMIUM })
const { answer, ...streaming } = await timeStreaming()
const figures = { ...(await measureLivePage(answer)), ...streaming }
await browser.close()
for (const [name, meaning] of Object.entries(MEANINGS)) console.log(`${name.padEnd(15)} ${meaning}`)
console.log(JSON.stringify(figures))
process.exit(0)

async function printChunks(folder) {
  const names = readdirSync(join(folder, 'assets')).filter(name => /\.(js|css)$/.test(name))
  const chunks = await Promise.all(
    names.map(async name => {
      const { length: size } = await compress(readFileSync(join(folder, 'assets', name)))
      return { name, size }
    }),
  )
  for (const { name, size } of chunks.sort((a, b) => b.size - a.size))
    console.log(`${String(kB(size)).padStart(7)} kB  ${name}`)
}

/** How soon the page is there, and what long answers and lists cost it. */
async function measureLivePage(answer) {
  const server = spawn(process.execPath, ['e2e/server/start.mjs', String(DEMO_PORT), String(LIVE_PORT)])
  // Also when a measurement breaks off: the next run would measure this build.
  process.once('exit', () => server.kill())
  const base = `http://localhost:${LIVE_PORT}`
  await untilServed(base)
  const build = await serveBuild(LIVE, base)
  const { state, ...starts } = await measureStarts(browser, build)

  const context = await browser.newContext({ locale: 'zh-CN', storageState: state })
  const chat = await context.newPage()
  await chat.goto(`${build.url}/#/chat`)
  await chat.getByText('对答如流').waitFor()
  const updateMs = await measureUpdates(chat, answer)

  await context.close()
  const consoleFigures = await measureConsole(browser, `http://localhost:${DEMO_PORT}`)
  return { ...starts, updateMs, ...consoleFigures }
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
