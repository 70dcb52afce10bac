import { useSyncExternalStore } from 'react'
import { fetchTwice } from '../../core/diagnostics/missingPart'

interface LazyTool<Tool> {
  readonly load: () => Promise<Tool>
  /** Null until it has loaded; the component is drawn again then. */
  readonly useTool: () => Tool | null
}

/** A library that only some answers need, fetched by the first one that does. */
function lazyTool<Tool>(fetch: () => Promise<Tool>): LazyTool<Tool> {
  let tool: Tool | null = null
  let loading: Promise<Tool> | null = null
  const waiting = new Set<() => void>()

  const load = () => {
    loading ??= fetchTwice(fetch).then(
      fetched => {
        tool = fetched
        for (const redraw of [...waiting]) redraw()
        return fetched
      },
      error => {
        loading = null
        throw error
      },
    )
    return loading
  }
  const subscribe = (redraw: () => void) => {
    waiting.add(redraw)
    const ask = () => {
      load().catch(() => {
        // The source stays in sight until the network is back, or another answer needs the tool.
      })
    }
    ask()
    addEventListener('online', ask)
    return () => {
      waiting.delete(redraw)
      removeEventListener('online', ask)
    }
  }
  const current = () => tool
  return { load, useTool: () => useSyncExternalStore(subscribe, current) }
}

export const formulaRenderer = lazyTool(async () => (await import('./katex')).default)
export const highlighter = lazyTool(async () => (await import('./highlightLibrary')).default)
