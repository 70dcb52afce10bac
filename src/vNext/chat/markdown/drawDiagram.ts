import { loadDiagramRenderer } from './diagramRenderer'
import { sanitizeDiagram } from './inlineSvg'

/** The diagram as safe markup; fails where the source cannot be drawn. */
export async function drawDiagram(id: string, source: string): Promise<string> {
  const renderer = await loadDiagramRenderer()
  const { svg } = await renderer.render(id, withoutFetching(source))
  const safe = sanitizeDiagram(svg)
  if (!safe) throw new Error('The renderer gave no drawing')
  return safe
}

/**
 * The renderer measures its drawing on the page, before anybody can clean it: what would fetch a picture or a
 * style there must not reach it. Node shapes name pictures in a notation that knows escapes.
 */
function withoutFetching(source: string): string {
  const calm = source.replace(/(url|image-set)\s*\(/gi, '$1 (').replace(/@import/gi, '@ import')
  return calm.includes('@{') ? calm.replaceAll('\\', '').replace(/\bimg\b/g, 'IMG') : calm
}
