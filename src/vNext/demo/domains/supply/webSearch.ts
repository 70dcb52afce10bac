/*
 * Manages the keys, quotas and usage figures of the web-search providers. Keys and typed quotas
 * are kept in the demo state, whereas the usage report is computed from the clock alone, so saving
 * keys or quotas does not alter it. A quota read prefers the official figure, but the answers to
 * saving or clearing a typed figure leave the official one out, so that they show the effect of
 * the change. Config writes answer with the view of the whole search configuration.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { WebSearchProvider, WebSearchQuota, WebSearchUsage } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { localDay } from '../../engine/days'
import { refusal } from '../../engine/errors'
import { webSearchConfigView } from '../../shared/views'
import type { DemoState } from '../../state/types'

/**
 * Quota items and usage by provider are listed in this order.
 */
const PROVIDERS = ['bocha', 'tavily', 'zhipu'] as const satisfies WebSearchProvider[]
/** The one provider that reports its own quota and does the demo's searches. */
const REPORTING_PROVIDER = 'tavily'
/**
 * Both key lengths are inclusive and apply after trimming.
 */
const MIN_KEY = 8
const MAX_KEY = 512
const MAX_REMAINING = 99_999_999

/** What is left at a provider; the figure typed by hand shows where nothing official is known or wanted. */
function webSearchQuotaItem(
  state: DemoState,
  provider: WebSearchProvider,
  { skipOfficial = false } = {},
): WebSearchQuota {
  const { configured } = state.webSearchProviders[provider]
  const manual = state.webSearchQuotaManual[provider] ?? null
  const supportsOfficial = provider === REPORTING_PROVIDER
  const item = { provider, configured, supportsOfficial, manual, officialError: null }
  // The official figure needs a configured key. The typed one still travels along in manual, so it
  // is not lost from the answer.
  if (supportsOfficial && configured && !skipOfficial) {
    const official = state.webSearchQuotaOfficial
    // Usage beyond the limit shows as 0 left.
    return { ...item, kind: 'official', remaining: Math.max(0, official.limit - official.usage), official }
  }
  // This tests the record and not the number, so a typed 0 is still a manual figure.
  return manual
    ? { ...item, kind: 'manual', remaining: Math.max(0, manual.entered - manual.usedSince), official: null }
    : { ...item, kind: 'none', remaining: null, official: null }
}

type DayFigures = WebSearchUsage['daily'][number]

/** Made-up searches that depend on the calendar day alone. */
function searchesOf(date: Date): DayFigures {
  // For 15 September the figure is 15 + 9 × 3 = 42, and 42 × 7 = 294 leaves 18 searches after
  // division by 23. 42 is not divisible by 5, so none of them fails.
  const figure = date.getDate() + (date.getMonth() + 1) * 3
  const total = (figure * 7) % 23
  // A day without searches gets no error, or ok would be negative.
  const error = total > 0 && figure % 5 === 0 ? 1 : 0
  return { date: localDay(date), total, ok: total - error, error }
}

/** The last days up to today, oldest first. */
function searchDays(now: number, count: number): DayFigures[] {
  // Days are counted by calendar date in local time. A day number of 0 or less rolls back into the
  // previous month, and a change to or from summer time skips no day.
  const today = new Date(now)
  return Array.from({ length: count }, (_, index) =>
    searchesOf(new Date(today.getFullYear(), today.getMonth(), today.getDate() - (count - 1 - index))),
  )
}

const totalOf = (days: readonly DayFigures[]) => days.reduce((sum, { total }) => sum + total, 0)

/**
 * Cuts fractions off first and then limits: 7.9 becomes 7, 0 becomes 1 and 365 becomes 90. NaN
 * falls back to 30, as does a missing value.
 */
function clampDays(days = 30): number {
  const whole = Math.trunc(days)
  return Number.isNaN(whole) ? 30 : Math.min(90, Math.max(1, whole))
}

const NEVER_USED = { total: 0, ok: 0, error: 0, last30d: 0, lastUsedAt: null }

function webSearchUsage(now: number, days: number): WebSearchUsage {
  const generatedAt = new Date(now).toISOString()
  // Always 30 days, whatever number the caller asked to see.
  const last30d = totalOf(searchDays(now, 30))
  const total = last30d + 118
  const error = Math.max(1, Math.round(total * 0.02))
  // The automatic share is the remainder, so both shares add up to the total despite the rounding.
  const on = Math.round(total * 0.6)
  const used = { total, ok: total - error, error, last30d, lastUsedAt: generatedAt }
  // All use is booked on the reporting provider. The sign of getTimezoneOffset is turned round
  // because it counts minutes behind UTC: UTC+8 gives 480 here.
  return {
    ...used,
    today: totalOf(searchDays(now, 1)),
    last7d: totalOf(searchDays(now, 7)),
    userCount: 9,
    firstUsedAt: '2026-07-31T09:12:00.000Z',
    byTrigger: { on, auto: total - on },
    byProvider: PROVIDERS.map(provider =>
      provider === REPORTING_PROVIDER ? { provider, ...used } : { provider, ...NEVER_USED },
    ),
    daily: searchDays(now, days),
    days,
    tzOffset: -new Date(now).getTimezoneOffset(),
    generatedAt,
  }
}

/**
 * Takes dates and time zone from the full report, so the empty one covers the same days with every
 * figure at 0.
 */
function emptyWebSearchUsage(now: number, days: number): WebSearchUsage {
  const { daily, tzOffset, generatedAt } = webSearchUsage(now, days)
  return {
    ...NEVER_USED,
    today: 0,
    last7d: 0,
    userCount: 0,
    firstUsedAt: null,
    byTrigger: { on: 0, auto: 0 },
    byProvider: PROVIDERS.map(provider => ({ provider, ...NEVER_USED })),
    daily: daily.map(({ date }) => ({ date, total: 0, ok: 0, error: 0 })),
    days,
    tzOffset,
    generatedAt,
  }
}

/** The web-search providers: their keys, what is left of them, and how much was searched. */
export function createWebSearchOperations({ state, clock, nowText, adminRead, write }: DemoContext) {
  return {
    webSearchConfig: () => adminRead(() => webSearchConfigView(state)),

    saveWebSearchConfig: ({ provider, apiKey }) =>
      write(() => {
        // Blanks around a pasted key are forgiven; blanks inside it are refused.
        const key = apiKey.trim()
        if (key.length < MIN_KEY || key.length > MAX_KEY || /\s/.test(key)) {
          throw refusal(400, 'INVALID_SEARCH_API_KEY', 'API Key 需为 8–512 位且不能含空白字符')
        }
        // The key itself is not stored, only its last four characters.
        state.webSearchProviders[provider] = {
          configured: true,
          source: 'admin',
          keySuffix: key.slice(-4),
          updatedAt: nowText(),
        }
        // A saved key makes its provider active without a separate call.
        state.webSearchActive = provider
        return webSearchConfigView(state)
      }),

    activateWebSearchProvider: provider =>
      write(() => {
        if (!state.webSearchProviders[provider].configured) {
          throw refusal(400, 'SEARCH_PROVIDER_NOT_CONFIGURED', '该搜索服务还没有配置 Key，先保存 Key 再启用')
        }
        state.webSearchActive = provider
        return webSearchConfigView(state)
      }),

    // The default is read at the time of the call. The cleared provider stays the active one, now
    // without a key.
    clearWebSearchConfig: (provider = state.webSearchActive) =>
      write(() => {
        state.webSearchProviders[provider] = {
          configured: false,
          source: 'none',
          keySuffix: null,
          updatedAt: null,
        }
        return webSearchConfigView(state)
      }),

    webSearchQuota: () =>
      adminRead(() => ({
        items: PROVIDERS.map(provider => webSearchQuotaItem(state, provider)),
        generatedAt: nowText(),
      })),

    saveWebSearchQuota: ({ provider, remaining }) =>
      write(() => {
        // isSafeInteger also turns down NaN, fractions and values that are not numbers.
        if (!Number.isSafeInteger(remaining) || remaining < 0 || remaining > MAX_REMAINING) {
          throw refusal(400, 'INVALID_QUOTA_REMAINING', `remaining（剩余次数）需为 0–${MAX_REMAINING} 的整数`)
        }
        // Typing a figure starts its count of use again at 0.
        state.webSearchQuotaManual[provider] = { entered: remaining, enteredAt: nowText(), usedSince: 0 }
        return webSearchQuotaItem(state, provider, { skipOfficial: true })
      }),

    clearWebSearchQuota: provider =>
      write(() => {
        delete state.webSearchQuotaManual[provider]
        return webSearchQuotaItem(state, provider, { skipOfficial: true })
      }),

    webSearchUsage: days => {
      // Limited once, so the normal and the empty report cover the same number of days.
      const count = clampDays(days)
      return adminRead(() => webSearchUsage(clock.now(), count), {
        emptyValue: emptyWebSearchUsage(clock.now(), count),
      })
    },
  } satisfies Partial<QichuanApi['admin']>
}
