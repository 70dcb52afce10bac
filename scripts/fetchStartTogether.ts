import type { IndexHtmlTransformContext, Plugin } from 'vite'
import { apiMode } from './apiMode.mjs'

type Bundle = NonNullable<IndexHtmlTransformContext['bundle']>

const IS_DEMO = apiMode() === 'mock'

/** What the entry asks for first: the application and its backend. */
const NEEDED_AT_ONCE = [
  '/shell/entry/page.tsx',
  '/shell/root/VNextRoot.tsx',
  IS_DEMO ? '/vNext/demo/index.ts' : '/core/http/client.ts',
]

/** The pages that most visits begin with, and what stands beside the chat where there is room. */
const FIRST_PAGES = {
  '/chat': ['/chat/ChatScreen.tsx'],
  '/login': ['/account/signin/LoginPage.tsx'],
  navigation: ['/shell/frames/ConsoleNav.tsx'],
}

/**
 * Lets browsers fetch the entry and what it needs at once together, not one after the other, and tells the entry which
 * files the first pages need (`shell/entry/fetchFirstPage.ts`).
 */
export const fetchStartTogether: Plugin = {
  name: 'qichuan:fetch-start-together',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      // Pages without the application have no script of their own to wait for.
      if (!html.includes('type="module"')) return
      const start = filesOf(bundle, NEEDED_AT_ONCE).filter(file => !html.includes(file))
      const isLeft = (file: string) => !html.includes(file) && !start.includes(file)
      const pages = Object.entries(FIRST_PAGES).map(([path, modules]) => [
        path,
        filesOf(bundle, modules)
          .filter(isLeft)
          .map(file => `./${file}`),
      ])
      return {
        html,
        tags: [
          {
            tag: 'meta',
            attrs: { name: 'first-pages', content: JSON.stringify(Object.fromEntries(pages)) },
            injectTo: 'head' as const,
          },
          ...start.map(file => ({
            tag: 'link',
            attrs: {
              // The styles are put on by the part that needs them, which notices when they are missing.
              ...(file.endsWith('.css') ? { rel: 'preload', as: 'style' } : { rel: 'modulepreload' }),
              crossorigin: true,
              href: `./${file}`,
            },
            injectTo: 'head' as const,
          })),
        ],
      }
    },
  },
}

/** The files that these modules need to run, each after those that it builds on. */
function filesOf(bundle: Bundle, modules: readonly string[]): string[] {
  const seen = new Set<string>()
  const files = new Set<string>()
  const add = (name: string) => {
    const part = bundle[name]
    if (part?.type !== 'chunk' || seen.has(name)) return
    seen.add(name)
    part.imports.forEach(add)
    files.add(name)
    for (const style of part.viteMetadata?.importedCss ?? []) files.add(style)
  }
  for (const part of Object.values(bundle)) {
    if (part.type !== 'chunk') continue
    if (part.moduleIds.some(id => modules.some(module => id.endsWith(module)))) add(part.fileName)
  }
  return [...files]
}
