import mermaid from 'mermaid'
import base from '../../shell/kit/styles/base.css?inline'
import tokens from '../../shell/kit/styles/tokens.css?inline'
import { mendDiagram } from './mendDiagram'

// The script of the page in which diagrams are drawn; `diagramRenderer.ts` opens that page and says what it may do.

declare global {
  interface Window {
    qcRenderDiagram?: typeof renderDiagram
  }
}

// Drawn for paper; after dark the style sheet turns the colours round.
const PAPER_AND_INK = {
  mainBkg: '#dfe8f0',
  nodeBorder: '#5f6d7a',
  nodeTextColor: '#2f3b46',
  textColor: '#2f3b46',
  titleColor: '#2f3b46',
  lineColor: '#5f6d7a',
  arrowheadColor: '#5f6d7a',
  edgeLabelBackground: '#f3f7fb',
  clusterBkg: '#f3f7fb',
  clusterBorder: '#bc9a5c',
  actorBkg: '#dfe8f0',
  actorBorder: '#5f6d7a',
  actorTextColor: '#2f3b46',
  signalColor: '#5f6d7a',
  signalTextColor: '#2f3b46',
  noteBkgColor: '#f3e6c8',
  noteBorderColor: '#bc9a5c',
  actorLineColor: '#5f6d7a',
  labelBoxBorderColor: '#5f6d7a',
  pieStrokeColor: '#fffdf9',
  pieOuterStrokeWidth: '0',
  pieOpacity: '1',
  sectionBkgColor: '#f4f0e6',
  altSectionBkgColor: '#fffdf9',
  sectionBkgColor2: '#f4f0e6',
  taskBkgColor: '#c9d3da',
  taskBorderColor: '#8fa0ad',
  taskTextColor: '#2f3b46',
  activeTaskBkgColor: '#e0c48f',
  activeTaskBorderColor: '#bc9a5c',
  critBkgColor: '#d9b0a3',
  critBorderColor: '#a03c2b',
  todayLineColor: '#a03c2b',
  gridColor: '#d8d2c4',
  stateBkg: '#dfe8f0',
  innerEndBackground: '#5f6d7a',
  labelBackgroundColor: '#f3f7fb',
  rowOdd: '#fffdf9',
  rowEven: '#f4f0e6',
  quadrant1Fill: '#dfe8f0',
  quadrant2Fill: '#f3f7fb',
  quadrant3Fill: '#fffdf9',
  quadrant4Fill: '#f3f7fb',
  quadrantPointFill: '#bc9a5c',
  quadrantInternalBorderStrokeFill: '#d8d2c4',
  quadrantExternalBorderStrokeFill: '#5f6d7a',
  archGroupBorderColor: '#bc9a5c',
  tagLabelBackground: '#f3e6c8',
  tagLabelBorder: '#bc9a5c',
}

/** For slices, branches and sections, in turn. All carry dark letters. */
const TINTS = ['#e0c48f', '#b4c5d1', '#d9b0a3', '#b9caa8', '#cbbbd6', '#ecdcb4', '#a5c3bd', '#dcc0a6']

const SERIES = Object.fromEntries(
  Array.from({ length: 12 }, (_, index) => {
    const tint = TINTS[index % TINTS.length]
    return [
      [`pie${index + 1}`, tint],
      [`cScale${index}`, tint],
      [`cScaleLabel${index}`, '#2f3b46'],
      [`cScaleInv${index}`, '#8fa0ad'],
      [`git${index}`, tint],
      [`gitBranchLabel${index}`, '#2f3b46'],
      [`fillType${index}`, tint],
    ]
  }).flat(),
)

const LOCKED_SETTINGS = [
  'secure',
  'securityLevel',
  'startOnLoad',
  'maxTextSize',
  'maxEdges',
  'suppressErrorRendering',
  'dompurifyConfig',
  'htmlLabels',
  'theme',
  'themeCSS',
  'themeVariables',
  'fontFamily',
  'altFontFamily',
  'fontSize',
]

mermaid.initialize({
  startOnLoad: false,
  securityLevel: 'strict',
  // A diagram may not change these by lines of its own.
  secure: LOCKED_SETTINGS,
  htmlLabels: true,
  dompurifyConfig: {
    FORBID_TAGS: ['img', 'picture', 'image', 'video', 'audio', 'style', 'link', 'form'],
  },
  theme: 'default',
  themeVariables: { ...PAPER_AND_INK, ...SERIES, xyChart: { plotColorPalette: TINTS.join() } },
  fontFamily: 'inherit',
  suppressErrorRendering: true,
  // By itself a timeline is as wide as the window: unreadable on the card, or too narrow for its dates.
  gantt: { useWidth: 720, axisFormat: '%m-%d', fontSize: 14, sectionFontSize: 14 },
})

// Boxes and gaps follow their words, which are measured as the application would show them.
const styles = document.createElement('style')
styles.textContent = tokens + base
document.head.append(styles)
document.body.className = 'vnext'

// A node may name a picture. None comes here, and without it the renderer would give up the whole drawing.
Object.defineProperties(HTMLImageElement.prototype, {
  decode: { value: async () => {} },
  naturalWidth: { value: 1 },
  naturalHeight: { value: 1 },
})

const MOST_PACKET_ROWS = 256

/** "+999999999" is one line of source and ten thousand rows of a drawing, at which the page stands still. */
async function refuseEndlessPacket(source: string): Promise<void> {
  const { db } = await mermaid.mermaidAPI.getDiagramFromText(source)
  const rows = 'getPacket' in db && typeof db.getPacket === 'function' ? db.getPacket().length : 0
  if (rows > MOST_PACKET_ROWS) throw new Error('The diagram is too long to be drawn')
}

let last: Promise<unknown> = Promise.resolve()

/** One after the other: a diagram that is only read leaves its title to the one that is being drawn. */
export function renderDiagram(id: string, source: string): Promise<string> {
  const drawn = last.then(() => draw(id, source))
  last = drawn.catch(() => {})
  return drawn
}

async function draw(id: string, source: string): Promise<string> {
  const type = mermaid.detectType(source)
  if (type === 'packet') await refuseEndlessPacket(source)
  const mended = mendDiagram(source, type)
  // Of these the renderer leaves words out without a complaint.
  const losesWords = type === 'mindmap' || type === 'sequence'
  const [first, second] = losesWords ? [mended, source] : [source, mended]
  const { svg } = await mermaid.render(id, first).catch(() => mermaid.render(id, second))
  return svg
}

window.qcRenderDiagram = renderDiagram
