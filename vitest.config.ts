import { defineConfig, mergeConfig } from 'vitest/config'
import viteConfig from './vite.config.ts'

export default mergeConfig(
  viteConfig,
  defineConfig({
    test: { include: ['src/**/*.test.{ts,tsx}', 'e2e/server/*.test.ts'], env: { TZ: 'Asia/Shanghai' } },
  }),
)
