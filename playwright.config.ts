import { defineConfig } from '@playwright/test'

const DEMO_PORT = 4610
const LIVE_PORT = 4611

export default defineConfig({
  testDir: 'e2e',
  testMatch: /\.spec\.ts$/,
  outputDir: '.cache/journeys',
  fullyParallel: true,
  workers: process.env.CI ? 4 : undefined,
  retries: process.env.CI ? 1 : 0,
  timeout: 45_000,
  use: {
    baseURL: `http://localhost:${DEMO_PORT}`,
    launchOptions: { executablePath: process.env.QC_CHROMIUM },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    trace: 'retain-on-failure',
  },
  projects: [
    { name: 'demo', testIgnore: /live\// },
    { name: 'live', testMatch: /live\/.*\.spec\.ts/, use: { baseURL: `http://localhost:${LIVE_PORT}` } },
  ],
  webServer: {
    command: `node e2e/server/start.mjs ${DEMO_PORT} ${LIVE_PORT}`,
    url: `http://localhost:${LIVE_PORT}/`,
    reuseExistingServer: false,
  },
})
