import { defineConfig, mergeConfig } from 'vitest/config'
import viteConfig from './vite.config.ts'

export default mergeConfig(
  viteConfig,
  defineConfig({
    test: {
      include: ['src/**/*.test.{ts,tsx}', 'e2e/server/*.test.ts'],
      env: { TZ: 'Asia/Shanghai' },
      // Parts that load on demand take their time on a busy machine.
      testTimeout: 20_000,
    },
  }),
)
