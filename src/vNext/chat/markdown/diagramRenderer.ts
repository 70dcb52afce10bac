type DiagramRenderer = typeof import('mermaid')['default']

// Diagrams lie on paper in every theme.
const PAPER_AND_INK = {
  mainBkg: '#f4f0e6',
  nodeBorder: '#5f6d7a',
  nodeTextColor: '#2f3b46',
  textColor: '#2f3b46',
  titleColor: '#2f3b46',
  lineColor: '#5f6d7a',
  arrowheadColor: '#5f6d7a',
  edgeLabelBackground: '#fbf9f3',
  clusterBkg: '#fbf9f3',
  clusterBorder: '#bc9a5c',
  actorBkg: '#f4f0e6',
  actorBorder: '#5f6d7a',
  actorTextColor: '#2f3b46',
  signalColor: '#5f6d7a',
  signalTextColor: '#2f3b46',
  noteBkgColor: '#f3e6c8',
  noteBorderColor: '#bc9a5c',
}

let loading: Promise<DiagramRenderer> | null = null

/** Loads the diagram renderer once for the page; after a failure the next diagram tries again. */
export function loadDiagramRenderer(): Promise<DiagramRenderer> {
  loading ??= import('mermaid').then(
    ({ default: mermaid }) => {
      mermaid.initialize({
        startOnLoad: false,
        securityLevel: 'strict',
        theme: 'default',
        themeVariables: PAPER_AND_INK,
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
