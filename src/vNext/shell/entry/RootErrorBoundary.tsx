import { Component, type ErrorInfo, type ReactNode } from 'react'
import { logDiagnostic } from '../../core/diagnostics/log'
import { isPageServed } from '../../core/diagnostics/pageServed'
import { startCrashRecovery, tryAutoRecover } from '../../core/diagnostics/recovery'
import './RootErrorBoundary.css'

type BoundaryState =
  | { readonly phase: 'fine' }
  | { readonly phase: 'failed' }
  /** As before, and the page cannot be loaded anew: the network is missing. */
  | { readonly phase: 'offline' }
  /** The page is about to reload. */
  | { readonly phase: 'recovering' }

/**
 * The last line of defence. It stands outside the language provider and the design system, either of which
 * may be what failed: its texts are fixed, and so are its few styles.
 */
export class RootErrorBoundary extends Component<{ children: ReactNode }, BoundaryState> {
  override state: BoundaryState = { phase: 'fine' }

  static getDerivedStateFromError(): BoundaryState {
    return { phase: 'failed' }
  }

  override componentDidMount() {
    window.addEventListener('popstate', this.recoverOnBack)
  }

  override componentWillUnmount() {
    window.removeEventListener('popstate', this.recoverOnBack)
  }

  override componentDidCatch(thrown: unknown, { componentStack }: ErrorInfo) {
    const { message, stack } = thrown instanceof Error ? thrown : new Error(String(thrown))
    logDiagnostic('error', 'react', message, `${stack}\n--component stack--${componentStack ?? ''}`)
  }

  private readonly recoverOnBack = async () => {
    const { phase } = this.state
    if (phase === 'fine' || phase === 'recovering') return
    const recovery = await tryAutoRecover('根兜底：用户按系统返回')
    if (recovery !== 'refused') this.setState({ phase: recovery === 'leaving' ? 'recovering' : 'offline' })
  }

  private readonly recoverNow = async () => {
    if (await isPageServed()) startCrashRecovery('根兜底：用户点了返回应用')
    else this.setState({ phase: 'offline' })
  }

  override render() {
    const { phase } = this.state
    if (phase === 'fine') return this.props.children
    if (phase === 'recovering') {
      return <p className="qc-root-error">正在为你恢复，马上就好…</p>
    }
    return (
      <main className="qc-root-error" role="alert">
        <h1>😥 界面出错了</h1>
        <p>
          错误已自动记录。点下方按钮回到应用，然后到「我的 → 反馈与建议」勾选附带诊断日志，把问题发给开发者。
        </p>
        <p className="qc-root-error-detail">
          {phase === 'offline'
            ? '网络没连上，检查一下网络（或正在使用的代理/加速器）后重试。'
            : '页面出了点问题，请刷新重试'}
        </p>
        <button type="button" onClick={this.recoverNow}>
          返回应用
        </button>
      </main>
    )
  }
}
