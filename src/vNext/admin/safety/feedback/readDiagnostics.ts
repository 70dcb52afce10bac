import { translate } from '../../../core/i18n/translate'
import { isRecord } from '../../../core/isRecord'
import { formatDateTime } from '../../../shell/kit/format'

/** A diagnostics report as the staff reads it. */
interface ReadableDiagnostics {
  /** The same report with its structure in sight. */
  readonly text: string
  /** What it says in short; nothing where it is no report. */
  readonly facts: readonly string[]
}

const MOST_GROWTH = 20

/** Reports come from users' devices and from older versions: any of it may be missing, or not even be JSON. */
export function readDiagnostics(received: string): ReadableDiagnostics {
  try {
    const report: unknown = JSON.parse(received)
    const indented = JSON.stringify(report, null, 2)
    // Brackets thousands deep grow a thousandfold by their indentation.
    const text = indented.length > MOST_GROWTH * received.length ? received : indented
    return { text, facts: report ? factsOf(report) : [] }
  } catch {
    // No JSON, or nested deeper than can be written again.
    return { text: received, facts: [] }
  }
}

const PLATFORM_LABELS: ReadonlyMap<unknown, string> = new Map([
  ['android-apk', 'Android 应用'],
  ['ios-app', 'iOS 应用'],
])

function factsOf(report: unknown): string[] {
  const version = fieldOf(fieldOf(report, 'app'), 'name')
  const platform = fieldOf(fieldOf(report, 'device'), 'platform')
  const errorCount = fieldOf(report, 'errorCount')
  const logs = fieldOf(report, 'logs')
  const createdAt = fieldOf(report, 'createdAt')
  return [
    translate('版本 {v}', { v: typeof version === 'string' && version ? version : '—' }),
    translate(PLATFORM_LABELS.get(platform) ?? '浏览器'),
    ...(typeof errorCount === 'number' ? [translate('错误 {n} 条', { n: errorCount })] : []),
    ...(Array.isArray(logs) ? [translate('日志 {n} 条', { n: logs.length })] : []),
    ...(typeof createdAt === 'string' && createdAt
      ? [translate('生成于 {time}', { time: formatDateTime(createdAt) })]
      : []),
  ]
}

const fieldOf = (value: unknown, name: string): unknown => (isRecord(value) ? value[name] : undefined)
