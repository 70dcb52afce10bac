import { type DiagramRenderer, loadDiagramRenderer } from './diagramRenderer'
import { drawGuarded } from './drawingGuard'
import { sanitizeDiagram } from './inlineSvg'

/** The diagram as safe markup; fails where the source cannot be drawn. */
export async function drawDiagram(id: string, source: string): Promise<string> {
  const renderer = await loadDiagramRenderer()
  const calm = withoutFetching(source)
  if (PACKET.test(calm)) await refuseEndlessPacket(renderer, calm)
  const { svg } = await drawGuarded(calm, () => inPage(place => renderer.render(id, calm, place)))
  const safe = sanitizeDiagram(svg)
  if (!safe) throw new Error('The renderer gave no drawing')
  return safe
}

/** Boxes and gaps follow their words, which are measured in the page's own face: that of `body` is another one. */
async function inPage<T>(draw: (place: Element) => Promise<T>): Promise<T> {
  const place = document.createElement('div')
  place.className = 'md-drawing-place'
  ;(document.querySelector('.vnext') ?? document.body).append(place)
  try {
    return await draw(place)
  } finally {
    place.remove()
  }
}

/**
 * The renderer measures its drawing on the page, before anybody can clean it: what would fetch a picture or a
 * style there must not reach it. Node shapes name pictures in a notation that knows escapes.
 */
function withoutFetching(source: string): string {
  const calm = source.replace(/(url|image-set)\s*\(/gi, '$1 (').replace(/@import/gi, '@ import')
  return calm.includes('@{') ? calm.replaceAll('\\', '').replace(/\bimg\b/g, 'IMG') : calm
}

const PACKET = /^\s*packet\b/m
const MOST_PACKET_ROWS = 256

/** "+999999999" is one line of source and ten thousand rows of a drawing, at which the page stands still. */
async function refuseEndlessPacket(renderer: DiagramRenderer, source: string): Promise<void> {
  const { db } = await renderer.mermaidAPI.getDiagramFromText(source)
  const rows = 'getPacket' in db && typeof db.getPacket === 'function' ? db.getPacket().length : 0
  if (rows > MOST_PACKET_ROWS) throw new Error('The diagram is too long to be drawn')
}
