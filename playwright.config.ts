import { defineConfig } from '@playwright/test'
import { findChromium } from './scripts/chromium.mjs'

// The server takes free ports, so that several clones can be tested at once. The runner reads them from its
// first line into the environment, before the workers read this file again.
const { QC_DEMO_URL, QC_LIVE_URL } = process.env

export default defineConfig({
  testDir: 'e2e',
  testMatch: /\.spec\.ts$/,
  outputDir: '.cache/journeys',
  fullyParallel: true,
  workers: process.env.CI ? 4 : undefined,
  retries: process.env.CI ? 1 : 0,
  // A page that waits for the processor is no failure.
  timeout: 90_000,
  expect: { timeout: 15_000 },
  use: {
    baseURL: QC_DEMO_URL,
    launchOptions: {
      executablePath: findChromium() ?? undefined,
      // Saved files have Chinese names, which Chromium replaces where the system's language knows no UTF-8.
      env: { ...process.env, LC_ALL: 'C.UTF-8' },
    },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    trace: 'retain-on-failure',
  },
  projects: [
    { name: 'demo', testIgnore: /live\// },
    { name: 'live', testMatch: /live\/.*\.spec\.ts/, use: { baseURL: QC_LIVE_URL } },
  ],
  webServer: {
    command: 'node e2e/server/start.mjs',
    wait: { stdout: /demo: (?<qc_demo_url>\S+) live: (?<qc_live_url>\S+)/ },
  },
})
