import { build } from 'vite'

const PAGE = 'scripts/bench/stream.html'

/** Builds the page that `measureStreaming` opens, apart from the product. */
export async function buildStreamPage(outDir) {
  await build({ logLevel: 'warn', build: { outDir, emptyOutDir: true, rollupOptions: { input: PAGE } } })
}

/** Streams long answers with code, tables and formulas in 1,000 pieces each, without the chat around them. */
export async function measureStreaming(page, baseUrl) {
  await page.goto(new URL(PAGE, `${baseUrl.replace(/\/$/, '')}/`).href)
  await page.waitForFunction(() => 'bench' in window)
  const streams = await page.evaluate(() => window.bench.measure())
  // Of each piece the median: whatever else the machine does meanwhile hits one run, not most of them.
  const pieces = streams[0].map((_, piece) => median(streams.map(costs => costs[piece])))

  const client = await page.context().newCDPSession(page)
  const before = await usedMb(client)
  await page.evaluate(() => window.bench.keepHugeAnswer())
  return {
    streamGrowth: round(mean(pieces.slice(-100)) / mean(pieces.slice(0, 100))),
    longestPieceMs: round(Math.max(...streams.flat())),
    answerMb: round((await usedMb(client)) - before),
  }
}

async function usedMb(client) {
  await client.send('HeapProfiler.collectGarbage')
  const { usedSize } = await client.send('Runtime.getHeapUsage')
  return usedSize / 1e6
}

const mean = values => values.reduce((sum, value) => sum + value, 0) / values.length
const median = values => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]
const round = value => Math.round(value * 1000) / 1000
