import { fetchTwice } from '../../core/diagnostics/missingPart'
import type { renderDiagram } from './drawingPage'
import drawingPage from './drawingPage?worker&url'

export type DiagramRenderer = typeof renderDiagram

let loading: Promise<DiagramRenderer> | null = null

/** Loads the diagram renderer once for the page; after a failure the next diagram tries again. */
export function loadDiagramRenderer(): Promise<DiagramRenderer> {
  loading ??= fetchTwice(openDrawingPage).catch(error => {
    loading = null
    throw error
  })
  return loading
}

/**
 * A renderer measures its drawing on a page, before anybody can clean it, and a source can spell an address in more
 * ways than can be listed. So it works on a page of its own, where nothing can be fetched.
 */
function openDrawingPage(): Promise<DiagramRenderer> {
  // In a page without an address of its own Firefox does not know what 'self' is.
  const scripts = `'self' ${location.protocol}//${location.host}`
  const frame = document.createElement('iframe')
  frame.className = 'md-drawing-page'
  frame.srcdoc = `<!doctype html>
    <html lang="${document.documentElement.lang}">
      <meta http-equiv="Content-Security-Policy" content="default-src 'none'; script-src ${scripts}; style-src 'unsafe-inline'">
      <script type="module" src="${drawingPage}"></script>
    </html>`
  return new Promise((resolve, reject) => {
    frame.onload = () => {
      const render = frame.contentWindow?.qcRenderDiagram
      if (render) return resolve(render)
      frame.remove()
      // As browsers say it of other parts.
      reject(new TypeError('Importing a module script failed.'))
    }
    document.body.append(frame)
  })
}
