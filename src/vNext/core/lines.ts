import { isApiError, isNetworkFailure } from './errors'
import { isRecord, recordOf } from './isRecord'
import { withoutTrailingSlashes } from './lineList'
import { deviceStorage, type SafeStorage } from './storage/safe'

export const API_LINE_STORAGE_KEY = 'qc.vnext.api-line.v1'

/** The line chosen last, as the device keeps it. */
export interface ApiLineRecord {
  readonly base: string
  readonly at: number
}

export interface LineProbeResult {
  readonly base: string
  readonly ok: boolean
  readonly ms: number
}

export interface ApiLineState {
  readonly active: string
  readonly lines: readonly string[]
  readonly probing: boolean
  readonly lastProbeAt: number | null
  readonly lastResults: readonly LineProbeResult[] | null
}

export interface ApiLineManager {
  getActiveBase(): string
  /** A fetch that sends every request of any line to the active one. */
  wrapFetch(fetchFn: typeof fetch): typeof fetch
  /** Measures all lines and moves to a clearly better one; never rejects. */
  probe(reason: string): Promise<void>
  noteNetworkFailure(): void
  getState(): ApiLineState
}

type LineStorage = Pick<SafeStorage, 'getJson' | 'setJson'>

export interface ApiLineOptions {
  lines: readonly string[]
  /** Where the chosen line is remembered; null keeps it in memory alone. */
  storage?: LineStorage | null
  fetchFn?: typeof fetch
  now?: () => number
  probeTimeoutMs?: number
  minGainMs?: number
  minGainRatio?: number
  failureCooldownMs?: number
}

export function probeDeviceStorage(): SafeStorage | null {
  const key = `${API_LINE_STORAGE_KEY}.probe`
  return deviceStorage.set(key, '1') && deviceStorage.remove(key) ? deviceStorage : null
}

export function createApiLineManager({
  lines: configuredLines,
  storage = probeDeviceStorage(),
  fetchFn = (input, init) => fetch(input, init),
  now = Date.now,
  probeTimeoutMs = 5000,
  minGainMs = 200,
  minGainRatio = 0.3,
  failureCooldownMs = 30_000,
}: ApiLineOptions): ApiLineManager {
  const lines = [...new Set(configuredLines.map(withoutTrailingSlashes))]
  let active = rememberedLine(storage, lines) ?? lines[0] ?? ''
  let probing: Promise<void> | null = null
  let lastProbeAt: number | null = null
  let lastResults: LineProbeResult[] | null = null

  async function probeLine(base: string): Promise<LineProbeResult> {
    const startedAt = now()
    const abort = new AbortController()
    const timer = setTimeout(() => abort.abort(), probeTimeoutMs)
    const ok = await fetchFn(`${base}/downloads/app-meta.json`, {
      cache: 'no-store',
      signal: abort.signal,
    }).then(isBackendAnswer, () => false)
    clearTimeout(timer)
    return { base, ok, ms: now() - startedAt }
  }

  function moveTo(base: string, why: string) {
    console.info(`[线路] ${why}：${active} → ${base}`)
    active = base
    storage?.setJson(API_LINE_STORAGE_KEY, { base, at: now() } satisfies ApiLineRecord)
  }

  async function runProbe(reason: string) {
    const results = await Promise.all(lines.map(probeLine))
    lastResults = results
    lastProbeAt = now()
    const summary = results.map(({ base, ok, ms }) => `${base} ${ok ? `${ms}ms` : '不通'}`).join(' ｜ ')
    const label = `探测(${reason})`

    // Sorting is stable: among equal times the earlier line stays first.
    const fastest = results.filter(result => result.ok).sort((a, b) => a.ms - b.ms)[0]
    if (!fastest) {
      console.info(`[线路] ${label}：全部不通，保持 ${active}（${summary}）`)
      return
    }
    const current = results.find(result => result.base === active)
    if (!current?.ok) {
      moveTo(fastest.base, `${label}：当前线路不通`)
      return
    }
    const gain = current.ms - fastest.ms
    if (fastest.base !== active && gain >= minGainMs && fastest.ms <= current.ms * (1 - minGainRatio)) {
      moveTo(fastest.base, `${label}：快 ${gain}ms`)
      return
    }
    console.info(`[线路] ${label}：保持 ${active}（${summary}）`)
  }

  function probe(reason: string): Promise<void> {
    probing ??= runProbe(reason)
      .catch(() => {
        // A probe only advises; requests go on over the active line.
      })
      .finally(() => {
        probing = null
      })
    return probing
  }

  function noteNetworkFailure() {
    // The clock may have been set back since.
    const coolingDown = lastProbeAt !== null && Math.abs(now() - lastProbeAt) < failureCooldownMs
    if (lines.length < 2 || probing || coolingDown) return
    void probe('网络失败')
  }

  function onActiveLine(address: string): string {
    const line = lines.find(
      base =>
        base !== active &&
        (address === base || address.startsWith(`${base}/`) || address.startsWith(`${base}?`)),
    )
    return line === undefined ? address : active + address.slice(line.length)
  }

  return {
    getActiveBase: () => active,
    wrapFetch: inner => async (input, init) => {
      const target = typeof input === 'string' || input instanceof URL ? onActiveLine(String(input)) : input
      try {
        return await inner(target, init)
      } catch (error) {
        // A request that was given up for want of an answer names that as the reason.
        if (isNetworkFailure(error) || isApiError(init?.signal?.reason)) noteNetworkFailure()
        throw error
      }
    },
    probe,
    noteNetworkFailure,
    getState: () => ({ active, lines: [...lines], probing: probing !== null, lastProbeAt, lastResults }),
  }
}

/** A hotel's sign-in page answers every address too, and faster. */
async function isBackendAnswer(response: Response): Promise<boolean> {
  return response.ok && isRecord(await response.json().catch(() => null))
}

function rememberedLine(storage: LineStorage | null, lines: readonly string[]): string | undefined {
  const record = recordOf(storage?.getJson(API_LINE_STORAGE_KEY))
  if (typeof record.base !== 'string') return undefined
  const base = withoutTrailingSlashes(record.base)
  return lines.includes(base) ? base : undefined
}

let registered: ApiLineManager | null = null

export function registerApiLineManager(manager: ApiLineManager): void {
  registered = manager
}

/** The page's one line manager; none in a browser, which talks to its base address alone. */
export function getApiLineManager(): ApiLineManager | null {
  return registered
}
