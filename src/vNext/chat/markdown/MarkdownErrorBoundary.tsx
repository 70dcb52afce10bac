import { Component, type ReactNode } from 'react'
import { logDiagnostic } from '../../core/diagnostics/log'
import { isStaleChunkError, tryAutoRecover } from '../../core/diagnostics/recovery'
import { PlainAnswer } from './PlainAnswer'

interface Props {
  readonly content: string
  readonly children: ReactNode
}

/** An answer that cannot be drawn stays readable, and the rest of the page keeps working. */
export class MarkdownErrorBoundary extends Component<Props, { readonly isFailed: boolean }> {
  override state = { isFailed: false }

  static getDerivedStateFromError() {
    return { isFailed: true }
  }

  override componentDidCatch(error: unknown): void {
    const { message, stack } = error instanceof Error ? error : { message: String(error), stack: undefined }
    logDiagnostic('error', 'markdown', `正文渲染管线加载失败，已降级纯文本：${message}`, stack)
    if (isStaleChunkError(error)) tryAutoRecover('聊天正文：旧版本残留')
  }

  override render(): ReactNode {
    return this.state.isFailed ? <PlainAnswer content={this.props.content} /> : this.props.children
  }
}
