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
  const { streams, whole } = await page.evaluate(() => window.measureStreaming())
  // Of each piece the median: whatever else the machine does meanwhile hits one run, not most of them.
  const pieces = streams[0].map((_, piece) => median(streams.map(costs => costs[piece])))
  const first = mean(pieces.slice(0, 100))
  const last = mean(pieces.slice(-100))
  return {
    streamGrowth: round(last / first),
    streamVsWhole: round(last / median(whole)),
    longestPieceMs: round(Math.max(...streams.flat())),
  }
}

const mean = values => values.reduce((sum, value) => sum + value, 0) / values.length
const median = values => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]
const round = value => Math.round(value * 1000) / 1000
