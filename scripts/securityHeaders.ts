import { createHash } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Plugin } from 'vite'

/** Written into every build: what its server must send, by address. `*` stands for all others. */
const HEADERS_FILE = 'security-headers.json'
type HeadersByAddress = Readonly<Record<string, Readonly<Record<string, string>>>>

const INLINE_SCRIPT = /<script(?![^>]*\ssrc=)[^>]*>([\s\S]*?)<\/script>/g

/** Pages out of answers: they may do what any page may, but in an origin of their own. */
const PREVIEW_POLICY = {
  sandbox: ['allow-scripts'],
  'default-src': ['*', 'data:', 'blob:', "'unsafe-inline'", "'unsafe-eval'"],
  'frame-ancestors': ["'self'"],
}

/** `origins` are those of the backend and of the public site, where they are not the application's own. */
function applicationPolicy(pages: readonly string[], origins: readonly string[]) {
  const scripts = pages.flatMap(page => Array.from(page.matchAll(INLINE_SCRIPT), ([, script = '']) => script))
  const hashes = scripts.map(
    script => `'sha256-${createHash('sha256').update(script.replaceAll('\r\n', '\n')).digest('base64')}'`,
  )
  return {
    'default-src': ["'none'"],
    'script-src': ["'self'", ...hashes],
    'script-src-attr': ["'none'"],
    // Diagrams, formulas and measured layouts bring styles of their own.
    'style-src': ["'self'", "'unsafe-inline'"],
    // None from elsewhere: an address can carry words of the conversation. Those asked for come in frames.
    'img-src': ["'self'", 'data:', 'blob:', ...origins],
    'media-src': ["'self'", 'data:', 'blob:'],
    'font-src': ["'self'", 'data:'],
    'connect-src': ["'self'", 'data:', 'blob:', ...origins],
    'worker-src': ["'self'", 'blob:'],
    'frame-src': ["'self'"],
    'object-src': ["'none'"],
    'manifest-src': ["'self'"],
    'base-uri': ["'none'"],
    'form-action': ["'none'"],
    'frame-ancestors': ["'none'"],
  }
}

type Policy = Readonly<Record<string, readonly string[]>>

const policyText = (policy: Policy) =>
  Object.entries(policy)
    .map(([directive, sources]) => [directive, ...sources].join(' '))
    .join('; ')

/** What an answer could make a page fetch, or run. The shell adds scripts of its own. */
const SHOWN = ['img-src', 'style-src', 'media-src', 'font-src', 'frame-src', 'object-src', 'script-src-attr']

/** In the phone shell no server sends a policy: there the page brings the part of it that guards its users' words. */
function withOwnPolicy(page: string, policy: Policy): string {
  const shown = Object.fromEntries(Object.entries(policy).filter(([directive]) => SHOWN.includes(directive)))
  const mark = `<meta http-equiv="Content-Security-Policy" content="${policyText(shown)}" />`
  return page.replace(/<meta charset="utf-8" \/>/, charset => `${charset}\n    ${mark}`)
}

function originOf(address: string | undefined): string[] {
  return address && URL.canParse(address) ? [new URL(address).origin] : []
}

/** States the security policy of a build beside it, and sends it where Vite itself serves the build. */
export function securityHeaders(addresses: readonly (string | undefined)[]): Plugin {
  let folder = ''
  return {
    name: 'qichuan:security-headers',
    enforce: 'post',
    configResolved({ root, build }) {
      folder = join(root, build.outDir)
    },
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const pages = Object.values(bundle).flatMap(file =>
          file.type === 'asset' && file.fileName.endsWith('.html') ? [file] : [],
        )
        const origins = [...new Set(addresses.flatMap(originOf))]
        const policy = applicationPolicy(
          pages.map(({ source }) => String(source)),
          origins,
        )
        for (const page of pages) page.source = withOwnPolicy(String(page.source), policy)
        const common = {
          'Strict-Transport-Security': 'max-age=31536000',
          'X-Content-Type-Options': 'nosniff',
          'Referrer-Policy': 'no-referrer',
          // Else Firefox asks for the host of every link in sight, and that can carry words as well.
          'X-DNS-Prefetch-Control': 'off',
          // Payment pages open in windows that the application goes on watching.
          'Cross-Origin-Opener-Policy': 'same-origin-allow-popups',
        }
        const headers: HeadersByAddress = {
          '/preview.html': { ...common, 'Content-Security-Policy': policyText(PREVIEW_POLICY) },
          '*': { ...common, 'Content-Security-Policy': policyText(policy) },
        }
        this.emitFile({
          type: 'asset',
          fileName: HEADERS_FILE,
          source: `${JSON.stringify(headers, null, 2)}\n`,
        })
      },
    },
    async configurePreviewServer(server) {
      const headers: HeadersByAddress = JSON.parse(await readFile(join(folder, HEADERS_FILE), 'utf8'))
      server.middlewares.use((request, response, next) => {
        const [address = ''] = (request.url ?? '').split('?')
        for (const [name, value] of Object.entries(headers[address] ?? headers['*'] ?? {})) {
          response.setHeader(name, value)
        }
        next()
      })
    },
  }
}
