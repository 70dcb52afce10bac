import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { LazyMarkdown, loadMarkdown, prepareMarkdown } from '../../src/vNext/chat/LazyMarkdown'
import { formulaRenderer, highlighter } from '../../src/vNext/chat/markdown/tools'
import '../../src/vNext/shell/kit/styles/tokens.css'
import '../../src/vNext/shell/kit/styles/base.css'
import { longAnswer } from './longAnswer'

const PIECES = 1000
const RUNS = 5
const LENGTH = 40_000
const HUGE_LENGTH = 200_000

const host = document.querySelector('#root') ?? document.body

/** How long the page is busy with a change, in ms: script, styles and layout. */
function timeOf(change: () => void): number {
  const start = performance.now()
  flushSync(change)
  host.getBoundingClientRect()
  return performance.now() - start
}

const nextTask = () => new Promise(resolve => setTimeout(resolve))

/** The cost of each piece of an answer that arrives bit by bit. */
async function streamAnswer(root: Root, answer: string): Promise<number[]> {
  const costs: number[] = []
  const size = Math.ceil(answer.length / PIECES)
  let content = ''
  for (let start = 0; start < answer.length; start += size) {
    content += answer.slice(start, start + size)
    const text = prepareMarkdown(content, [], true)
    costs.push(timeOf(() => root.render(<LazyMarkdown content={text} generating />)))
    await nextTask()
  }
  return costs
}

async function measure() {
  await Promise.all([loadMarkdown(), formulaRenderer.load(), highlighter.load()])
  const answer = longAnswer(LENGTH)
  const runs: number[][] = []
  for (let run = 0; run <= RUNS; run++) {
    const root = createRoot(host)
    runs.push(await streamAnswer(root, answer))
    root.unmount()
  }
  // The first one warms up: otherwise the first pieces pay for the compiler, and the last ones look cheap.
  return runs.slice(1)
}

/** Leaves a huge answer on the page, for whoever looks at the memory. */
async function keepHugeAnswer(): Promise<void> {
  await streamAnswer(createRoot(host), longAnswer(HUGE_LENGTH))
}

const BENCH = { measure, keepHugeAnswer, longAnswer }

declare global {
  interface Window {
    bench: typeof BENCH
  }
}

window.bench = BENCH
