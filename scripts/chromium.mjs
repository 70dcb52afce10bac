import { spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

const PROGRAMS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'msedge']
const FIXED_PLACES = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
]

/** The browser named in QC_CHROMIUM, else one on this machine, else one from the system's packages. */
export function findChromium() {
  const named = process.env.QC_CHROMIUM
  if (named) return isProgram(named) ? named : null
  return installed() ?? (installFromSystem() ? installed() : null)
}

function installed() {
  const folders = (process.env.PATH ?? '').split(delimiter)
  const onPath = PROGRAMS.flatMap(program => folders.map(folder => join(folder, program)))
  return [...onPath, ...FIXED_PLACES].find(isProgram) ?? null
}

function isProgram(path) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

function installFromSystem() {
  if (!existsSync('/usr/bin/apt-get')) return false
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo', '-n']
  const apt = (...words) => {
    const [program, ...rest] = [...asRoot, 'apt-get', ...words]
    return (
      spawnSync(program, rest, {
        stdio: ['ignore', 'ignore', 'inherit'],
        env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
      }).status === 0
    )
  }
  console.log('Installing Chromium from the system’s packages …')
  // The pages are Chinese: without a font for it, their measures would be wrong.
  return apt('update') && apt('install', '-y', 'chromium', 'fonts-noto-cjk')
}
