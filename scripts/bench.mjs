// Sizes and speeds that users feel, measured on the finished builds in a real browser.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { chromium } from '@playwright/test'
import { preview } from 'vite'

const LIVE = '.cache/live'

const kB = bytes => Math.round(bytes / 100) / 10
const compressed = file => gzipSync(readFileSync(file)).length

printChunks(LIVE)
const browser = await chromium.launch({ executablePath: process.env.QC_CHROMIUM })
const figures = {
  signInKb: await weightUntil(LIVE, '/#/login', page =>
    page.getByRole('button', { name: '登录', exact: true }),
  ),
}
await browser.close()
console.log(JSON.stringify(figures))
process.exit(0)

function printChunks(folder) {
  const chunks = readdirSync(join(folder, 'assets'))
    .filter(name => /\.(js|css)$/.test(name))
    .map(name => ({ name, size: compressed(join(folder, 'assets', name)) }))
    .sort((a, b) => b.size - a.size)
  for (const { name, size } of chunks) console.log(`${String(kB(size)).padStart(7)} kB  ${name}`)
}

/** Compressed scripts and styles that a first visit fetches before the given control can be used. */
async function weightUntil(folder, path, control) {
  const server = await preview({ build: { outDir: folder }, preview: { port: 0 }, logLevel: 'silent' })
  const base = server.resolvedUrls.local[0].replace(/\/$/, '')
  const page = await browser.newPage({ locale: 'zh-CN' })
  const files = new Set()
  page.on('request', request => {
    const { pathname } = new URL(request.url())
    if (/\.(js|css)$/.test(pathname)) files.add(pathname)
  })
  // The backend that answers nobody yet.
  await page.route('**/app/v1/**', route => route.fulfill({ status: 401, json: { code: 'UNAUTHORIZED' } }))
  await page.goto(base + path)
  await control(page).waitFor()
  const sizes = [...files].map(file => compressed(join(folder, file)))
  await page.close()
  await new Promise(resolve => server.httpServer.close(resolve))
  return kB(sizes.reduce((sum, size) => sum + size, 0))
}
