import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'

const SETTINGS = {
  QC_API_MODE: 'live',
  QC_API_BASE_URL: '',
  QC_API_LINES: '',
  QC_PUBLIC_HOST: '',
  QC_APP_HOST: '',
  QC_MIRROR_HOST: '',
  QC_CODE_SHOP_URL: '',
  QC_TESTFLIGHT_CODE: '',
  QC_UPDATE_PUBLIC_KEY: '',
}

/** What the entry asks for first: the application and its backend. */
const NEEDED_AT_ONCE = [
  '/shell/root/VNextRoot.tsx',
  process.env.QC_API_MODE === 'mock' ? '/vNext/demo/index.ts' : '/core/http/client.ts',
]

/** Lets browsers fetch the entry and what it needs at once together, instead of one after the other. */
const fetchStartTogether: Plugin = {
  name: 'qichuan:fetch-start-together',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      // Pages without the application have no script of their own to wait for.
      if (!html.includes('type="module"')) return
      const needed = Object.values(bundle)
        .filter(part => part.type === 'chunk')
        .filter(({ facadeModuleId }) => NEEDED_AT_ONCE.some(module => facadeModuleId?.endsWith(module)))
      const links = new Map([
        ...needed.flatMap(({ fileName, imports }) =>
          [fileName, ...imports].map(file => [file, 'modulepreload'] as const),
        ),
        ...needed.flatMap(({ viteMetadata }) =>
          [...(viteMetadata?.importedCss ?? [])].map(file => [file, 'stylesheet'] as const),
        ),
      ])
      return [...links]
        .filter(([file]) => !html.includes(file))
        .map(([file, rel]) => ({
          tag: 'link',
          attrs: { rel, crossorigin: true, href: `./${file}` },
          injectTo: 'head' as const,
        }))
    },
  },
}

export default defineConfig({
  plugins: [react(), fetchStartTogether],
  // Fixed texts, so that a live build leaves the demo backend out.
  define: Object.fromEntries(
    Object.entries(SETTINGS).map(([name, fallback]) => [
      `import.meta.env.${name}`,
      JSON.stringify(process.env[name] ?? fallback),
    ]),
  ),
  // Relative, so that the same build serves a domain, a folder and the phone shell.
  base: './',
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 1500,
    rollupOptions: { input: ['index.html', 'ios.html'] },
  },
})
