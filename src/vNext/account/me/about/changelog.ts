import { createApiUrlBuilder } from '../../../core/http/requestCore'
import { translate } from '../../../core/i18n/translate'
import { recordOf } from '../../../core/isRecord'
import { BUILD_SETTINGS, IS_DEMO } from '../../../core/settings'
import { DEMO_CHANGELOG } from './demoChangelog'

export interface ChangelogEntry {
  readonly version: string
  readonly date: string
  readonly highlights: readonly string[]
}

export const loadChangelog = (): Promise<readonly ChangelogEntry[]> =>
  IS_DEMO ? Promise.resolve(DEMO_CHANGELOG) : fetchChangelog()

/** The release notes lie beside the API as a plain file, open to everybody. */
export async function fetchChangelog(fetchFn: typeof fetch = fetch): Promise<readonly ChangelogEntry[]> {
  const url = createApiUrlBuilder(BUILD_SETTINGS.apiBaseUrl)('downloads/changelog.json')
  const response = await fetchFn(url, { cache: 'no-store', credentials: 'omit' })
  if (!response.ok) throw new Error(translate('加载失败（{status}）', { status: response.status }))
  const { entries } = recordOf(await response.json())
  return Array.isArray(entries) ? entries.map(readEntry) : []
}

/** What an entry lacks is left out where it is shown. */
function readEntry(entry: unknown): ChangelogEntry {
  const { version, date, highlights } = recordOf(entry)
  return {
    version: textOf(version),
    date: textOf(date),
    highlights: Array.isArray(highlights) ? highlights.map(textOf).filter(Boolean) : [],
  }
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

/** Whether two texts name the same release: "v1.2" and "1.2.0" do. */
export function sameVersion(a: string, b: string): boolean {
  const [left, right] = [parseVersionNumbers(a), parseVersionNumbers(b)]
  if (left.length === 0 || right.length === 0) return a.trim() === b.trim()
  const longer = left.length > right.length ? left : right
  return longer.every((_, index) => (left[index] ?? 0) === (right[index] ?? 0))
}

function parseVersionNumbers(text: string): number[] {
  const parts = text
    .trim()
    .replace(/^v/i, '')
    .split(/[.\-+_]/)
  return parts.map(part => Number.parseInt(part, 10)).filter(Number.isFinite)
}
