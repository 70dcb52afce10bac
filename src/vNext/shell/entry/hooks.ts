import { type ClientPlatform, getClientPlatform } from '../../core/device/platform'
import { APP_BUILD, flushDiagnosticsLog, logDiagnostic } from '../../core/diagnostics/log'
import { isClaimed } from '../../core/diagnostics/missingPart'
import { isStaleChunkError, tryAutoRecover } from '../../core/diagnostics/recovery'
import { redactedExcerpt } from '../../core/diagnostics/redact'

const MAX_ARGUMENT_LENGTH = 200

const PLATFORM_LABELS: Readonly<Record<ClientPlatform, string>> = {
  'android-apk': 'APK',
  'ios-app': 'iOS',
  browser: '浏览器',
}

/** What did not fit into a frame comes with the next one. */
const HARMLESS_ERROR = /^ResizeObserver loop/

/** Warnings that tell nothing about a user's trouble. */
const USELESS_WARNING = /devtools|is deprecated in strictmode/i

/** Puts every uncaught error and everything the console reports into the diagnostics log. */
export function installGlobalErrorHooks(): void {
  window.addEventListener('error', event => {
    if (HARMLESS_ERROR.test(event.message)) return
    logDiagnostic('error', 'js', event.message || messageOf(event.error), stackOf(event.error))
  })
  window.addEventListener('unhandledrejection', event => {
    logDiagnostic('error', 'promise', messageOf(event.reason), stackOf(event.reason))
  })
  window.addEventListener('pagehide', flushDiagnosticsLog)

  const { error, warn } = console
  console.error = (...args: unknown[]) => {
    try {
      logDiagnostic('error', 'console', args.map(describeArgument).join(' '))
    } catch {
      // An argument that cannot be turned into text still reaches the console below.
    }
    error.apply(console, args)
  }
  console.warn = (...args: unknown[]) => {
    const text = args.map(arg => (typeof arg === 'string' ? arg : '')).join(' ')
    if (text.trim() && !USELESS_WARNING.test(text)) logDiagnostic('warn', 'console', text)
    warn.apply(console, args)
  }

  logDiagnostic('event', 'app', `启动 v${APP_BUILD.name} (${PLATFORM_LABELS[getClientPlatform()]})`)
}

export function describeArgument(arg: unknown): string {
  if (arg instanceof Error) return arg.message
  if (typeof arg === 'string') return arg
  return redactedExcerpt(JSON.stringify(arg), MAX_ARGUMENT_LENGTH)
}

function messageOf(reason: unknown): string {
  const message =
    typeof reason === 'object' && reason !== null && 'message' in reason ? reason.message : undefined
  return String(message || reason)
}

function stackOf(reason: unknown): string | undefined {
  return reason instanceof Error ? reason.stack : undefined
}

let uninstall: (() => void) | null = null

/**
 * Reloads a page whose parts have left the server after a release, unless whoever asked for the part deals
 * with its failure. That goes on to them in any case: swallowed, it would crash them in another way.
 */
export function installStaleChunkRecovery(): () => void {
  if (uninstall) return () => {}

  const recover = (error: unknown, reason: string) => {
    // The one who asked hears of it only after this event.
    setTimeout(() => {
      if (isStaleChunkError(error) && !isClaimed(error)) void tryAutoRecover(reason)
    })
  }
  const onPreloadError = ({ payload }: VitePreloadErrorEvent) => {
    logDiagnostic('error', 'vite', `分包预载失败：${messageOf(payload)}`, stackOf(payload))
    recover(payload, '全局：分包预载失败（旧版本残留）')
  }
  const onRejection = ({ reason }: PromiseRejectionEvent) => {
    recover(reason, '全局：未接住的分包加载失败（旧版本残留）')
  }
  window.addEventListener('vite:preloadError', onPreloadError)
  window.addEventListener('unhandledrejection', onRejection)
  uninstall = () => {
    window.removeEventListener('vite:preloadError', onPreloadError)
    window.removeEventListener('unhandledrejection', onRejection)
    uninstall = null
  }
  return uninstall
}
