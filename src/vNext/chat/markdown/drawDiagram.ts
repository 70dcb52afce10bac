import { loadDiagramRenderer } from './diagramRenderer'
import { drawGuarded } from './drawingGuard'
import { sanitizeDiagram } from './inlineSvg'

/** The diagram as safe markup; fails where the source cannot be drawn. */
export async function drawDiagram(id: string, source: string): Promise<string> {
  const render = await loadDiagramRenderer()
  const safe = sanitizeDiagram(await drawGuarded(source, () => render(id, source)))
  if (!safe) throw new Error('The renderer gave no drawing')
  return safe
}
