import { Component, type ErrorInfo, type ReactNode } from 'react'
import { logDiagnostic } from '../../core/diagnostics/log'
import { isStaleChunkError } from '../../core/diagnostics/recovery'
import { clearBootCache, purgeConversationCaches, purgePageCaches } from '../../core/storage/caches'
import { BootScreen } from '../frames/BootScreen'
import { forgetViews } from '../kit/data/keptViews'

interface Props {
  readonly path: string
  readonly children: ReactNode
}

interface State {
  readonly error: string | null
  readonly path: string
}

/** Keeps a crashing page from taking the application down; another page gives the rest a new chance. */
export class RouteErrorBoundary extends Component<Props, State> {
  override state: State = { error: null, path: this.props.path }

  static getDerivedStateFromError(error: unknown): Partial<State> {
    return { error: error instanceof Error ? error.message : String(error) }
  }

  static getDerivedStateFromProps({ path }: Props, state: State): State | null {
    return path === state.path ? null : { error: null, path }
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    const { message, stack } = error instanceof Error ? error : { message: String(error), stack: '' }
    // A part that could not be fetched breaks nothing.
    if (!isStaleChunkError(error)) forgetKept()
    logDiagnostic('error', 'route', message, `${stack ?? ''}\n--component stack--${componentStack ?? ''}`)
  }

  override render(): ReactNode {
    // An empty message is an error too.
    return this.state.error === null ? this.props.children : <BootScreen error={this.state.error} />
  }
}

/** What the device kept, of an older version perhaps, may be what broke the page, and would at every opening. */
function forgetKept(): void {
  forgetViews()
  purgePageCaches()
  purgeConversationCaches()
  clearBootCache()
}
