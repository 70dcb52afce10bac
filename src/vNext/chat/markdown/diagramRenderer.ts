type DiagramRenderer = typeof import('mermaid')['default']

let loading: Promise<DiagramRenderer> | null = null

/** Loads the diagram renderer once for the page; after a failure the next diagram tries again. */
export function loadDiagramRenderer(): Promise<DiagramRenderer> {
  loading ??= import('mermaid').then(
    ({ default: mermaid }) => {
      mermaid.initialize({
        startOnLoad: false,
        securityLevel: 'strict',
        theme: 'default',
        fontFamily: 'inherit',
        suppressErrorRendering: true,
      })
      return mermaid
    },
    error => {
      loading = null
      throw error
    },
  )
  return loading
}
