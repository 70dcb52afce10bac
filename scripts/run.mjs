#!/usr/bin/env node
// Every command of the project: installs what is missing, then does its work.
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, rmSync, statSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { findChromium } from './chromium.mjs'

const ROOT = dirname(dirname(fileURLToPath(import.meta.url)))
process.chdir(ROOT)

const COMMANDS = { start, test, dev, build, bench }

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
const isSupported = major === 20 ? minor >= 19 : major === 22 ? minor >= 12 : major > 22
if (!isSupported) fail(`栖川 needs Node.js 20.19, 22.12 or later; this is ${process.version}.`)

const [name = '', ...args] = process.argv.slice(2)
const command = Object.hasOwn(COMMANDS, name) ? COMMANDS[name] : null
if (!command) fail(`Usage: node scripts/run.mjs ${Object.keys(COMMANDS).join('|')}`)
installPackages()
await command(args)

/** The demo: built as users get it, then served on this machine. */
async function start() {
  buildFor('mock', '.cache/demo')
  const { preview } = await import('vite')
  const server = await preview({
    build: { outDir: '.cache/demo' },
    preview: { port: 4173, host: 'localhost' },
    logLevel: 'warn',
  })
  console.log(`\n栖川 is running: ${server.resolvedUrls?.local[0]}\nStop it with Ctrl+C.`)
}

async function dev(rest) {
  run('vite', rest, { QC_API_MODE: process.env.QC_API_MODE ?? 'mock' })
}

async function build() {
  buildFor(process.env.QC_API_MODE ?? 'live', 'dist')
}

async function bench(rest) {
  buildFor('live', '.cache/live')
  buildFor('mock', '.cache/demo')
  run(process.execPath, ['scripts/bench.mjs', ...rest], { QC_CHROMIUM: requireChromium() })
}

/** Type check, lint, unit tests and browser journeys; all of them run, whatever fails. */
async function test() {
  const chromium = requireChromium()
  const total = { passed: 0, failed: 0 }
  const count = (passed, failed) => {
    total.passed += passed
    total.failed += failed
  }
  const check = (title, tool, parameters) => {
    console.log(`\n── ${title}`)
    const ok = runQuietly(tool, parameters)
    count(ok ? 1 : 0, ok ? 0 : 1)
  }

  check('Type check', 'tsc', ['--noEmit'])
  check('Lint and format', 'biome', ['check'])

  console.log('\n── Unit tests')
  const unit = report('.cache/unit.json', file =>
    runQuietly('vitest', ['run', '--reporter=default', '--reporter=json', `--outputFile.json=${file}`]),
  )
  count(unit.json?.numPassedTests ?? 0, failures(unit, unit.json?.numFailedTests))

  console.log('\n── Browser journeys')
  buildFor('live', '.cache/live')
  buildFor('mock', '.cache/demo')
  const journeys = report('.cache/journeys.json', file =>
    runQuietly('playwright', ['test', '--reporter=list,json'], {
      QC_CHROMIUM: chromium,
      PLAYWRIGHT_JSON_OUTPUT_NAME: file,
    }),
  )
  const stats = journeys.json?.stats
  count((stats?.expected ?? 0) + (stats?.flaky ?? 0), failures(journeys, stats?.unexpected))

  console.log(`\n${total.passed} passed, ${total.failed} failed`)
  process.exit(total.failed === 0 ? 0 : 1)
}

/** A run that broke off counts as one failure even when no single test is to blame. */
function failures({ ok }, counted = 0) {
  return ok ? counted : Math.max(1, counted)
}

function report(file, execute) {
  rmSync(file, { force: true })
  const ok = execute(file)
  return { ok, json: existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : null }
}

function buildFor(mode, outDir) {
  run('vite', ['build', '--outDir', outDir, '--emptyOutDir', '--logLevel', 'warn'], { QC_API_MODE: mode })
}

function installPackages() {
  const installed = 'node_modules/.package-lock.json'
  const current =
    existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs
  if (current) return
  console.log('Installing packages …')
  const done = spawnSync('npm', ['ci', '--no-fund', '--no-audit', '--loglevel=error'], {
    stdio: 'inherit',
    shell: process.platform === 'win32',
  })
  if (done.status !== 0) fail('The packages could not be installed; the lines above say why.')
}

function requireChromium() {
  const found = findChromium()
  if (!found) {
    fail(
      'The browser tests need Chromium. Install Chromium or Chrome, or name its program in the setting QC_CHROMIUM.',
    )
  }
  return found
}

/** The program of an installed package, run by this very Node.js. */
function packageProgram(tool) {
  const names = { tsc: 'typescript', biome: '@biomejs/biome', playwright: '@playwright/test' }
  const manifestPath = createRequire(join(ROOT, 'package.json')).resolve(
    `${names[tool] ?? tool}/package.json`,
  )
  const { bin } = JSON.parse(readFileSync(manifestPath, 'utf8'))
  return join(dirname(manifestPath), typeof bin === 'string' ? bin : bin[tool])
}

function runQuietly(tool, parameters, env = {}) {
  const parts = tool === process.execPath ? parameters : [packageProgram(tool), ...parameters]
  return (
    spawnSync(process.execPath, parts, { stdio: 'inherit', env: { ...process.env, ...env } }).status === 0
  )
}

function run(tool, parameters, env = {}) {
  if (!runQuietly(tool, parameters, env)) process.exit(1)
}

function fail(message) {
  console.error(message)
  process.exit(1)
}
