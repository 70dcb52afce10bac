import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'
import { apiMode } from './scripts/apiMode.mjs'
import { fetchStartTogether } from './scripts/fetchStartTogether.ts'
import { firstPageChunks } from './scripts/firstPageChunks.ts'
import { licenceNotices } from './scripts/licenceNotices.ts'
import { securityHeaders } from './scripts/securityHeaders.ts'

const { env } = process

/** What paths are appended to. A forgotten "https://" would show only to users, as a network that fails. */
function host(name: string): string {
  const address = (env[name] ?? '').trim().replace(/\/+$/, '')
  // A path leads to the application's own origin.
  if (address && !/^(https?:\/)?\/[^/]/.test(address)) {
    throw new Error(`${name} is "${address}"; it must begin with "https://".`)
  }
  return address
}

const SETTINGS = {
  QC_API_BASE_URL: host('QC_API_BASE_URL'),
  QC_API_LINES: env.QC_API_LINES ?? '',
  QC_PUBLIC_HOST: host('QC_PUBLIC_HOST'),
  QC_APP_HOST: host('QC_APP_HOST'),
  QC_MIRROR_HOST: host('QC_MIRROR_HOST'),
  QC_CODE_SHOP_URL: env.QC_CODE_SHOP_URL ?? '',
  QC_CC_SWITCH_URL: env.QC_CC_SWITCH_URL ?? '',
  QC_BENCHLM_HOST: host('QC_BENCHLM_HOST'),
  QC_TESTFLIGHT_CODE: env.QC_TESTFLIGHT_CODE ?? '',
  QC_UPDATE_PUBLIC_KEY: env.QC_UPDATE_PUBLIC_KEY ?? '',
}

export default defineConfig({
  plugins: [
    react(),
    firstPageChunks,
    fetchStartTogether,
    licenceNotices(),
    securityHeaders([SETTINGS.QC_API_BASE_URL, ...SETTINGS.QC_API_LINES.split(','), SETTINGS.QC_PUBLIC_HOST]),
  ],
  // Fixed texts, so that a live build leaves the demo backend out.
  define: Object.fromEntries(
    Object.entries({ QC_API_MODE: apiMode(), ...SETTINGS }).map(([name, value]) => [
      `import.meta.env.${name}`,
      JSON.stringify(value),
    ]),
  ),
  // Relative, so that the same build serves a domain, a folder and the phone shell.
  base: './',
  worker: { format: 'es', plugins: () => [licenceNotices()] },
  build: {
    target: 'es2022',
    chunkSizeWarningLimit: 1500,
    rolldownOptions: { input: ['index.html', 'ios.html'] },
  },
})
