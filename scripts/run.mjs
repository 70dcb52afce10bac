#!/usr/bin/env node
// Every command of the project: installs what is missing, then does its work.
import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, rmSync, statSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { apiMode } from './apiMode.mjs'
import { findChromium } from './chromium.mjs'

const ROOT = dirname(dirname(fileURLToPath(import.meta.url)))
process.chdir(ROOT)

const NO_CHROMIUM =
  'The browser tests need Chromium. Install Chromium or Chrome, or name its program in the setting QC_CHROMIUM.'
const ANOTHER_BUILD = 'Another command is building 栖川 in this folder. Start this one again in a moment.'
const STOP_SIGNALS = ['SIGINT', 'SIGTERM', 'SIGHUP']

const COMMANDS = { start, test, dev, build, bench }

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number)
const isSupported = major === 20 ? minor >= 19 : major === 22 ? minor >= 12 : major > 22
if (!isSupported) fail(`栖川 needs Node.js 20.19, 22.12 or later; this is ${process.version}.`)

const [name = '', ...args] = process.argv.slice(2)
const command = Object.hasOwn(COMMANDS, name) ? COMMANDS[name] : null
if (!command) fail(`Usage: node scripts/run.mjs ${Object.keys(COMMANDS).join('|')}`)
await installPackages()
await command(args)

/** The demo: built as users get it, then served on this machine. */
async function start(rest) {
  const { port = 4173, host = 'localhost' } = readOptions(rest)
  buildFor('mock', '.cache/demo')
  const { preview } = await import('vite')
  const server = await preview({
    build: { outDir: '.cache/demo' },
    preview: { port: Number(port), host },
    logLevel: 'warn',
  })
  const { local = [], network = [] } = server.resolvedUrls ?? {}
  console.log(`\n栖川 is running: ${[...local, ...network].join('  ')}\nStop it with Ctrl+C.`)
}

/** "--port 5000", "--port=5000", and a bare "--host", which opens the demo to the network. */
function readOptions(rest) {
  const options = rest.join(' ').matchAll(/--(\w+)(?:[ =](?!-)(\S+))?/g)
  return Object.fromEntries(Array.from(options, ([, name, value = true]) => [name, value]))
}

async function dev(rest) {
  run('vite', rest, { QC_API_MODE: chosenMode('mock') })
}

async function build() {
  const mode = chosenMode('live')
  buildFor(mode, 'dist')
  const built = mode === 'live' ? 'the live application' : 'the demo, which accepts every password,'
  console.log(`Built ${built} in ${join(ROOT, 'dist')}`)
}

async function bench(rest) {
  const chromium = findChromium()
  if (!chromium) fail(NO_CHROMIUM)
  buildFor('live', '.cache/live')
  buildFor('mock', '.cache/demo')
  run(process.execPath, ['scripts/bench.mjs', ...rest], { QC_CHROMIUM: chromium })
}

/** Type check, lint, unit tests and browser journeys; all of them run, whatever fails. */
async function test() {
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
  const chromium = findChromium()
  if (!chromium) console.error(NO_CHROMIUM)
  const isReady = chromium && tryBuildFor('live', '.cache/live') && tryBuildFor('mock', '.cache/demo')
  if (isReady) runJourneys(chromium, count)
  else count(0, 1)

  console.log(`\n${total.passed} passed, ${total.failed} failed`)
  process.exit(total.failed === 0 ? 0 : 1)
}

function runJourneys(chromium, count) {
  const journeys = report('.cache/journeys.json', file =>
    runQuietly('playwright', ['test', '--reporter=list,json'], {
      QC_CHROMIUM: chromium,
      PLAYWRIGHT_JSON_OUTPUT_NAME: file,
    }),
  )
  const stats = journeys.json?.stats
  count((stats?.expected ?? 0) + (stats?.flaky ?? 0), failures(journeys, stats?.unexpected))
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
  if (!tryBuildFor(mode, outDir)) process.exit(1)
}

function tryBuildFor(mode, outDir) {
  const parameters = ['build', '--outDir', outDir, '--emptyOutDir', '--logLevel', 'warn']
  const { status, stderr } = spawnSync(process.execPath, [packageProgram('vite'), ...parameters], {
    stdio: ['inherit', 'inherit', 'pipe'],
    encoding: 'utf8',
    env: { ...process.env, QC_API_MODE: mode },
  })
  // Vite builds one at a time in a folder, and shows a stack trace to whoever comes second.
  const isTaken = status !== 0 && stderr.includes('another Vite build')
  if (stderr) console.error(isTaken ? ANOTHER_BUILD : stderr.trimEnd())
  return status === 0
}

function chosenMode(usual) {
  try {
    return apiMode(process.env.QC_API_MODE ?? usual)
  } catch (error) {
    return fail(error.message)
  }
}

async function installPackages() {
  const installed = 'node_modules/.package-lock.json'
  const current =
    existsSync(installed) && statSync(installed).mtimeMs >= statSync('package-lock.json').mtimeMs
  if (current) return
  console.log('Installing packages …')
  // npm writes this file last: without it an installation that breaks off never looks finished.
  rmSync(installed, { force: true })
  const isWindows = process.platform === 'win32'
  const npm = spawn('npm', ['ci', '--no-fund', '--no-audit', '--loglevel=error'], {
    stdio: 'inherit',
    shell: isWindows,
    // A process group of its own, which ends as one. Left to itself, npm works on after Ctrl+C.
    detached: !isWindows,
  })
  let wasStopped = false
  const stop = () => {
    wasStopped = true
    if (isWindows) npm.kill()
    else process.kill(-npm.pid, 'SIGKILL')
  }
  for (const signal of STOP_SIGNALS) process.on(signal, stop)
  const status = await new Promise(resolve => npm.on('error', resolve).on('exit', resolve))
  for (const signal of STOP_SIGNALS) process.off(signal, stop)
  if (wasStopped) fail('\nStopped. The next start installs the packages anew.')
  if (status !== 0) fail('The packages could not be installed; the lines above say why.')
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
