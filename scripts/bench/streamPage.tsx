import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import ReactMarkdown from 'react-markdown'
import rehypeHighlight from 'rehype-highlight'
import rehypeKatex from 'rehype-katex'
import remarkGfm from 'remark-gfm'
import remarkMath from 'remark-math'
import { LazyMarkdown, loadMarkdown, prepareMarkdown } from '../../src/vNext/chat/LazyMarkdown'
import { formulaRenderer, highlighter } from '../../src/vNext/chat/markdown/tools'
import '../../src/vNext/shell/styles/tokens.css'
import '../../src/vNext/shell/styles/base.css'
import { longAnswer } from './longAnswer'

const PIECES = 1000
const RUNS = 5
const REMARK_PLUGINS = [remarkGfm, remarkMath]
const REHYPE_PLUGINS = [rehypeKatex, rehypeHighlight]

const host = document.querySelector('#root') ?? document.body
const answer = longAnswer()
const untilPiece = (piece: number) => answer.slice(0, Math.ceil((answer.length * piece) / PIECES))

/** How long the page is busy with a change, in ms: script, styles and layout. */
function timeOf(change: () => void): number {
  const start = performance.now()
  flushSync(change)
  host.getBoundingClientRect()
  return performance.now() - start
}

const nextTask = () => new Promise(resolve => setTimeout(resolve))

/** The cost of each piece of an answer that arrives bit by bit. */
async function streamAnswer(): Promise<number[]> {
  const root = createRoot(host)
  const costs: number[] = []
  for (let piece = 1; piece <= PIECES; piece++) {
    costs.push(
      timeOf(() => root.render(<LazyMarkdown content={prepareMarkdown(untilPiece(piece))} generating />)),
    )
    await nextTask()
  }
  root.unmount()
  return costs
}

/** The cost of one more piece if the whole text is rendered again. */
async function renderWhole(): Promise<number[]> {
  const root = createRoot(host)
  const costs: number[] = []
  for (let piece = PIECES - 5; piece <= PIECES; piece++) {
    const text = untilPiece(piece)
    costs.push(
      timeOf(() =>
        root.render(
          <ReactMarkdown remarkPlugins={REMARK_PLUGINS} rehypePlugins={REHYPE_PLUGINS}>
            {text}
          </ReactMarkdown>,
        ),
      ),
    )
    await nextTask()
  }
  root.unmount()
  // The first one also builds the page.
  return costs.slice(1)
}

async function measure() {
  await Promise.all([loadMarkdown(), formulaRenderer.load(), highlighter.load()])
  // Once for warming up: otherwise the first pieces pay for the compiler, and the last ones look cheap.
  await streamAnswer()
  const streams: number[][] = []
  for (let run = 0; run < RUNS; run++) streams.push(await streamAnswer())
  return { streams, whole: await renderWhole() }
}

declare global {
  interface Window {
    measureStreaming: typeof measure
  }
}

window.measureStreaming = measure
