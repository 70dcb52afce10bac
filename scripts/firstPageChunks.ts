import { build, type Plugin, type Rolldown, type UserConfig } from 'vite'

type Chunks = ReadonlyMap<string, Rolldown.OutputChunk>

interface Step {
  readonly modules: readonly string[]
  readonly file: string
  /** Holds what other pages use as well: they need not fetch this one for it. */
  readonly shared?: string
}

/** What most visits begin with, in the order in which it is needed: each step goes on from those before it. */
const STEPS: readonly Step[] = [
  { modules: ['/shell/entry/main.tsx', '/core/http/client.ts'], file: 'index' },
  { modules: ['/shell/entry/page.tsx'], file: 'index-page' },
  { modules: ['/shell/root/VNextRoot.tsx'], file: 'application' },
  { modules: ['/i18n/en/firstPages.ts'], file: 'en' },
  { modules: ['/account/signin/LoginPage.tsx'], file: 'LoginPage', shared: 'application' },
  { modules: ['/chat/ChatScreen.tsx'], file: 'ChatScreen', shared: 'chat' },
  { modules: ['/shell/frames/ConsoleNav.tsx'], file: 'ConsoleNav' },
]

const FILES = STEPS.flatMap(({ file, shared = file }) => [shared, file])

/**
 * Left to itself, the bundler makes a file of every few lines that the same pages share, and the chat begins
 * with eighty of them. Here each step of the start is one file. Which modules a step needs shows only once the
 * unused ones are gone, and so a first run bundles without writing anything.
 */
export const firstPageChunks: Plugin = {
  name: 'qichuan:first-page-chunks',
  apply: 'build',
  async config(config) {
    const fileOf = filesByModule(await bundleOnce(config))
    const group = {
      debugName: 'first pages',
      // Styles that several files share would be a file of their own: they go with the first that needs them.
      name: (id: string, modules: Rolldown.ChunkingContext) => {
        const importers = id.endsWith('.css') ? (modules.getModuleInfo(id)?.importers ?? []) : []
        const needed = [id, ...importers].map(each => fileOf.get(each))
        return FILES.find(file => needed.includes(file)) ?? null
      },
      // The steps are complete: what a module needs stands in its own or in an earlier one.
      includeDependenciesRecursively: false,
    }
    const output: Rolldown.OutputOptions = {
      codeSplitting: { groups: [group] },
      chunkFileNames: chunk => `assets/${chunkName(chunk)}-[hash].js`,
    }
    return { build: { rolldownOptions: { output } } }
  },
}

function chunkName({ name, moduleIds }: Rolldown.PreRenderedChunk): string {
  // The bundler's own few lines, which the entry needs as well.
  if (name === 'rolldown-runtime') return 'index-runtime'
  // Named after its icon, a file called "share" or "ban" is taken for an advertisement by content blockers.
  return moduleIds.every(id => id.includes('/lucide-react/')) ? 'icons' : '[name]'
}

async function bundleOnce({ define, worker }: UserConfig): Promise<Chunks> {
  const { output } = (await build({
    configFile: false,
    logLevel: 'error',
    define,
    worker,
    build: { write: false, minify: false, cssMinify: false },
  })) as Rolldown.RolldownOutput
  return new Map(output.flatMap(part => (part.type === 'chunk' ? [[part.fileName, part]] : [])))
}

/** The file of each module that one of the steps needs. */
function filesByModule(chunks: Chunks): ReadonlyMap<string, string> {
  const files = new Map<string, string>()
  for (const { modules, file, shared = file } of STEPS) {
    const isOwn = ({ moduleIds }: Rolldown.OutputChunk) =>
      moduleIds.some(id => modules.some(module => id.endsWith(module)))
    const seen = new Set<string>()
    const add = (name: string) => {
      const chunk = chunks.get(name)
      if (!chunk || seen.has(name)) return
      seen.add(name)
      chunk.imports.forEach(add)
      for (const id of chunk.moduleIds) if (!files.has(id)) files.set(id, isOwn(chunk) ? file : shared)
    }
    for (const chunk of chunks.values()) if (isOwn(chunk)) add(chunk.fileName)
  }
  return files
}
