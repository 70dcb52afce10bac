const UPDATES = 100
/** Slower than the page shows them, so that each piece is an update of its own. */
const PAUSE_MS = 80

/**
 * How long the main thread works for each further piece of an answer, in the whole chat page: script, styles,
 * layout and painting. The answer comes from the page itself, its first part at once.
 */
export async function measureUpdates(page, answer) {
  await page.evaluate(answerInPieces, { answer, updates: UPDATES, pause: PAUSE_MS })
  await page.getByPlaceholder('输入消息').fill('说得详细些')
  await page.keyboard.press('Enter')
  // The first part has to be drawn, and its colours and formulas to be loaded.
  await page.locator('.qc-bubble.is-writing .katex').first().waitFor()
  await page.getByRole('button', { name: '回到底部' }).click()
  await page.waitForTimeout(3000)

  const client = await page.context().newCDPSession(page)
  // In the thread's own time: whatever else the machine does meanwhile does not count.
  await client.send('Performance.enable', { timeDomain: 'threadTicks' })
  const before = await busySeconds(client)
  await page.evaluate(() => window.sendPieces())
  return Math.round(((await busySeconds(client)) - before) * (10_000 / UPDATES)) / 10
}

async function busySeconds(client) {
  const { metrics } = await client.send('Performance.getMetrics')
  return metrics.find(({ name }) => name === 'TaskDuration').value
}

function answerInPieces({ answer, updates, pause }) {
  const PIECE = 20
  const opening = answer.length - updates * PIECE
  const realFetch = window.fetch
  window.fetch = (address, options) => {
    const url = address instanceof Request ? address.url : String(address)
    if (!url.includes('chat/completions')) return realFetch(address, options)
    const body = new ReadableStream({
      start(controller) {
        let sequence = 0
        const send = text => {
          const data = JSON.stringify({ requestId: 'bench', sequence: ++sequence, text })
          controller.enqueue(new TextEncoder().encode(`event: delta\ndata: ${data}\n\n`))
        }
        send(answer.slice(0, opening))
        window.sendPieces = async () => {
          for (let start = opening; start < answer.length; start += PIECE) {
            send(answer.slice(start, start + PIECE))
            await new Promise(resolve => setTimeout(resolve, pause))
          }
        }
      },
    })
    return Promise.resolve(new Response(body, { headers: { 'Content-Type': 'text/event-stream' } }))
  }
}
