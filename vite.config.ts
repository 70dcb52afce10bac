import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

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

export default defineConfig({
  plugins: [react()],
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
