import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import type { Plugin } from 'vite'

const NOTICES_FILE = 'licenses.txt'
const NOTICE = /^(licen[cs]e|copying|notice|third[-_]party)(?!.*\.[cm]?[jt]s)/i
const PACKAGE_FOLDER = /^.*node_modules\/(?:@[^/]+\/)?[^/]+/

/** The folders of the packages that this build took files from, with those of these files. */
const packages = new Map<string, Set<string>>()

/**
 * Writes the notices of all packages that a build holds into one file beside the page, word for word. Belongs
 * to the plugins of the page and to those of its workers, which are built first.
 */
export function licenceNotices(): Plugin {
  let isWorker = false
  return {
    name: 'qichuan:licence-notices',
    apply: 'build',
    configResolved(config) {
      isWorker = config.isWorker
    },
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        for (const part of Object.values(bundle)) {
          for (const file of part.type === 'chunk' ? part.moduleIds : part.originalFileNames) collect(file)
        }
        if (isWorker) return
        const source = [...packages]
          .map(noticesOf)
          .sort()
          .join(`\n\n${'─'.repeat(80)}\n\n`)
        this.emitFile({ type: 'asset', fileName: NOTICES_FILE, source: `${source}\n` })
      },
    },
  }
}

function collect(file: string) {
  const folder = PACKAGE_FOLDER.exec(file)?.[0]
  if (!folder || file.startsWith('\0')) return
  const folders = packages.get(resolve(folder)) ?? new Set([resolve(folder)])
  packages.set(resolve(folder), folders.add(dirname(resolve(file))))
}

function noticesOf([folder, folders]: [string, Set<string>]): string {
  const { name, version, license, repository } = JSON.parse(
    readFileSync(join(folder, 'package.json'), 'utf8'),
  )
  // Some licences ask to say where the source is.
  const source = repository?.url ?? repository
  const notices = [...folders].flatMap(path =>
    readdirSync(path, { withFileTypes: true })
      .filter(entry => entry.isFile() && NOTICE.test(entry.name))
      .map(entry => readFileSync(join(path, entry.name), 'utf8').trim()),
  )
  const title = `${name} ${version}${license ? ` (${license})` : ''}`
  return [source ? `${title}\n${source}` : title, ...notices].join('\n\n')
}
