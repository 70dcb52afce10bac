import { build } from 'vite'

const PAGE = 'scripts/bench/stream.html'

/** Builds the page that `measureStreaming` opens, apart from the product. */
export async function buildStreamPage(outDir) {
  await build({ logLevel: 'warn', build: { outDir, emptyOutDir: true, rollupOptions: { input: PAGE } } })
}

/**
 * Streams a long answer with code, tables and formulas in 1,000 pieces.
 * - streamGrowth: the last hundred pieces against the first hundred
 * - streamVsWhole: a late piece against rendering the whole text anew
 * - longestPieceMs: the longest that one piece kept the page busy
 */
export async function measureStreaming(page, baseUrl) {
  await page.goto(new URL(PAGE, `${baseUrl.replace(/\/$/, '')}/`).href)
  await page.waitForFunction(() => 'measureStreaming' in window)
  const { pieces, whole } = await page.evaluate(() => window.measureStreaming())
  const first = mean(pieces.slice(0, 100))
  const last = mean(pieces.slice(-100))
  return {
    streamGrowth: round(last / first),
    streamVsWhole: round(last / mean(whole)),
    longestPieceMs: round(Math.max(...pieces)),
  }
}

const mean = values => values.reduce((sum, value) => sum + value, 0) / values.length
const round = value => Math.round(value * 1000) / 1000
