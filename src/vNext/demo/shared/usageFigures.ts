/*
 * Invents usage figures for the demo and sums them into reports. demoDailyUsage derives one day
 * from its local calendar date; demoUsageDays strings days together up to today, and the overview,
 * model and key reports add those up and split the totals. No state is kept, so reports over the
 * same days start from the same totals. Days follow the local time zone of the runtime.
 */
import type { DailyUsage, DailyUsageReport, KeyUsage, ModelUsage, UsageOverview } from '../../core/api/types'
import { DAY_MS, localDay } from '../engine/days'

/** Made-up usage that depends on the calendar day alone: a day shows the same figures at every visit. */
export function demoDailyUsage(date: Date): DailyUsage {
  const midnight = new Date(date.getFullYear(), date.getMonth(), date.getDate())
  const dayNumber = Math.floor(midnight.getTime() / DAY_MS)
  // The second remainder keeps the result in 0 to range - 1 for days before 1970 too: for
  // dayNumber -1, vary(31, 23) goes from -8 to 15.
  const vary = (factor: number, range: number) => (((dayNumber * factor) % range) + range) % range

  const isWeekend = midnight.getDay() === 0 || midnight.getDay() === 6
  // As 31 and 23 share no factor, one day in 23 gets no requests; the others get 6 to 22 at
  // weekends and 12 to 28 on weekdays.
  const requests = vary(31, 23) === 0 ? 0 : 6 + vary(37, 17) + (isWeekend ? 0 : 6)
  return {
    date: localDay(midnight),
    requests,
    costMicrounits: requests * (240_000 + vary(53, 9) * 20_000),
    inputTokens: requests * (720 + vary(29, 13) * 40),
    outputTokens: requests * (380 + vary(17, 11) * 30),
  }
}

/** How many days a usage query covers. */
export function clampUsageDays(days?: number): number {
  const rounded = Math.round(days ?? 30)
  return Number.isFinite(rounded) ? Math.min(90, Math.max(1, rounded)) : 30
}

const daysBefore = (now: number, count: number): Date => {
  const today = new Date(now)
  // Date carries a day of zero or less into the month before: 1 October less 2 days is day -1,
  // which is 29 September.
  return new Date(today.getFullYear(), today.getMonth(), today.getDate() - count)
}

export function demoUsageDays(days: number, now: number): DailyUsageReport {
  return {
    days: Array.from({ length: days }, (_, index) => demoDailyUsage(daysBefore(now, days - 1 - index))),
    tzOffset: -new Date(now).getTimezoneOffset(),
  }
}

export function emptyUsageDays(days: number, now: number): DailyUsageReport {
  const report = demoUsageDays(days, now)
  const nothing = { requests: 0, costMicrounits: 0, inputTokens: 0, outputTokens: 0 }
  return { ...report, days: report.days.map(({ date }) => ({ date, ...nothing })) }
}

type Totals = Omit<DailyUsage, 'date'>

function totalsOf(days: readonly DailyUsage[]): Totals {
  const sum = (field: keyof Totals) => days.reduce((total, day) => total + day[field], 0)
  return {
    requests: sum('requests'),
    costMicrounits: sum('costMicrounits'),
    inputTokens: sum('inputTokens'),
    outputTokens: sum('outputTokens'),
  }
}

export function demoUsageOverview(activeApiKeys: number, now: number): UsageOverview {
  const today = demoDailyUsage(new Date(now))
  // The day of the month doubles as the number of days, so on the 15th the sum runs from the 1st
  // to the 15th.
  const month = totalsOf(demoUsageDays(new Date(now).getDate(), now).days)
  return {
    today: { requests: today.requests, costMicrounits: today.costMicrounits },
    month: { requests: month.requests, costMicrounits: month.costMicrounits },
    avgDurationMs24h: today.requests === 0 ? null : 1843,
    activeApiKeys,
    generatedAt: new Date(now).toISOString(),
  }
}

export function emptyUsageOverview(generatedAt: string): UsageOverview {
  const nothing = { requests: 0, costMicrounits: 0 }
  return { today: nothing, month: { ...nothing }, avgDurationMs24h: null, activeApiKeys: 0, generatedAt }
}

const MODEL_SHARES = [
  { model: 'gpt-5.6-turbo', share: 0.46, durationMs: 4280 },
  { model: 'claude-sonnet-latest', share: 0.34, durationMs: 5230 },
  { model: 'gemini-pro-latest', share: 0.2, durationMs: 3910 },
] as const

export function demoUsageByModel(days: number, now: number): { items: ModelUsage[] } {
  const totals = totalsOf(demoUsageDays(days, now).days)
  return {
    items: MODEL_SHARES.map(({ model, share, durationMs }) => {
      // Each share is rounded on its own, so the items may differ slightly from the total: 16
      // requests split into 7, 5 and 3.
      const requests = Math.round(totals.requests * share)
      return {
        model,
        requests,
        costMicrounits: Math.round(totals.costMicrounits * share),
        inputTokens: Math.round(totals.inputTokens * share),
        outputTokens: Math.round(totals.outputTokens * share),
        avgDurationMs: requests === 0 ? null : durationMs,
      }
    }),
  }
}

const APP_SHARE = 0.72

/** Splits the use between the app itself and one developer key. */
export function demoUsageByKey(
  days: number,
  key: { id: string; name: string },
  now: number,
): { items: KeyUsage[] } {
  const totals = totalsOf(demoUsageDays(days, now).days)
  const requests = Math.round(totals.requests * APP_SHARE)
  const costMicrounits = Math.round(totals.costMicrounits * APP_SHARE)
  // setHours changes the date it is given, so each call needs a Date of its own, which daysBefore
  // creates.
  const lastUsed = (date: Date, hours: number, minutes: number, used: number) =>
    used === 0 ? null : new Date(date.setHours(hours, minutes)).toISOString()
  // The key takes the remainder instead of a rounded 28 percent, so both items add up to the
  // total: of 10 requests, 7 and 3.
  const keyRequests = totals.requests - requests
  return {
    items: [
      {
        apiKeyId: null,
        name: null,
        requests,
        costMicrounits,
        lastUsedAt: lastUsed(daysBefore(now, 0), 8, 42, requests),
      },
      {
        apiKeyId: key.id,
        name: key.name,
        requests: keyRequests,
        costMicrounits: totals.costMicrounits - costMicrounits,
        lastUsedAt: lastUsed(daysBefore(now, 1), 20, 14, keyRequests),
      },
    ],
  }
}
