import { recordOf } from '../../../core/isRecord'
import { deviceStorage, tabStorage } from '../../../core/storage/safe'

// ── The welcome tour: once per user and device, and again when asked for ──

const REPLAY_KEY = 'qc.onboarding.replay'
const REPLAY_RETURN_KEY = 'qc.onboarding.replayReturn'
const doneKey = (userId: string) => `qc.onboarding.done.${userId}`

/** True also when storage refuses to answer: nobody may be caught in the tour at every start. */
export function isOnboardingDone(userId: string): boolean {
  try {
    return deviceStorage.storageOrNull()?.getItem(doneKey(userId)) !== null
  } catch {
    return true
  }
}

export function markOnboardingDone(userId: string, now = Date.now()): void {
  deviceStorage.set(doneKey(userId), String(now))
}

/** Marks from before there were coach marks are void, so that the tour can seed them. */
export function repairOnboardingMark(userId: string): void {
  if (deviceStorage.get(coachSectionKey(userId, 'home')) === null) deviceStorage.remove(doneKey(userId))
}

export function requestOnboardingReplay(returnPath: string): void {
  tabStorage.set(REPLAY_KEY, '1')
  tabStorage.set(REPLAY_RETURN_KEY, returnPath)
}

export const takeOnboardingReplay = (): boolean => take(REPLAY_KEY) === '1'

export function takeOnboardingReturn(): string | null {
  const path = take(REPLAY_RETURN_KEY)
  return path?.startsWith('/') ? path : null
}

function take(key: string): string | null {
  const value = tabStorage.get(key)
  tabStorage.remove(key)
  return value
}

/** What a page asks for when it wants the tour shown; the tour itself lies over all pages. */
export interface WelcomeTourRequest {
  /** The user has talked here before. */
  readonly veteran: boolean
  readonly onFinish: (destination?: 'gallery') => void
}

let tourRequest: WelcomeTourRequest | null = null
const tourListeners = new Set<() => void>()

/** Shows the tour, as soon as the start of the application allows, until the returned function is called. */
export function requestWelcomeTour(request: WelcomeTourRequest): () => void {
  setTourRequest(request)
  return () => {
    if (tourRequest === request) setTourRequest(null)
  }
}

export const requestedWelcomeTour = (): WelcomeTourRequest | null => tourRequest

export function onWelcomeTourRequest(listener: () => void): () => void {
  tourListeners.add(listener)
  return () => tourListeners.delete(listener)
}

function setTourRequest(request: WelcomeTourRequest | null): void {
  tourRequest = request
  for (const listener of [...tourListeners]) listener()
}

// ── Coach marks: bubbles that explain the controls of a page once ──

export const COACH_SECTIONS = ['home', 'model-picker', 'me', 'images', 'videos'] as const
export type CoachSectionId = (typeof COACH_SECTIONS)[number]

export const COACH_SEEDED_EVENT = 'qc:coach-seeded'

export const coachSectionKey = (userId: string, section: string) => `qc.onboarding.coach.${section}.${userId}`
const coachStepKey = (userId: string, section: string) => `qc.onboarding.coach.step.${section}.${userId}`

/** Lets every section run that has not run yet. */
export function seedCoachMarks(userId: string): void {
  for (const section of COACH_SECTIONS) {
    const key = coachSectionKey(userId, section)
    if (deviceStorage.get(key) === null) deviceStorage.set(key, 'pending')
  }
  globalThis.dispatchEvent?.(new Event(COACH_SEEDED_EVENT))
}

export function isCoachPending(userId: string, section: string): boolean {
  return deviceStorage.get(coachSectionKey(userId, section)) === 'pending'
}

export function completeCoachSection(userId: string, section: string): void {
  deviceStorage.set(coachSectionKey(userId, section), 'done')
  tabStorage.remove(coachStepKey(userId, section))
}

/** The step that this tab had reached, so that a reload goes on there. */
export function readCoachStep(userId: string, section: string): number {
  const step = Number(tabStorage.get(coachStepKey(userId, section)))
  return Number.isInteger(step) && step > 0 ? step : 0
}

export function writeCoachStep(userId: string, section: string, step: number): void {
  tabStorage.set(coachStepKey(userId, section), String(step))
}

// ── Tips: single reminders in the first two weeks ──

export const TIPS_WINDOW_MS = 1_209_600_000
export const TIP_GAP_MS = 21_600_000
export const TIP_MAX_SHOWS = 2

export interface TipsState {
  /** When the last tip was shown, or the tour ended. */
  readonly last?: number
  readonly counts: Readonly<Record<string, number>>
}

const quietKey = (userId: string) => `qc.onboarding.quiet.${userId}`
export const tipsStateKey = (userId: string) => `qc.onboarding.tips.${userId}`

/** Muting hides the coach marks too. */
export const isTipsMuted = (userId: string): boolean => deviceStorage.get(quietKey(userId)) === '1'

export function setTipsMuted(userId: string, isMuted: boolean): void {
  if (isMuted) deviceStorage.set(quietKey(userId), '1')
  else deviceStorage.remove(quietKey(userId))
}

export function canShowTipNow(userId: string, now: number): boolean {
  if (isTipsMuted(userId) || deviceStorage.get(coachSectionKey(userId, 'home')) === null) return false
  const doneAt = Number(deviceStorage.get(doneKey(userId)))
  if (!(doneAt > 0) || now - doneAt > TIPS_WINDOW_MS) return false
  const { last } = readTips(userId)
  return last === undefined || now - last >= TIP_GAP_MS
}

export function tipBelowLimit(userId: string, tip: string): boolean {
  return (readTips(userId).counts[tip] ?? 0) < TIP_MAX_SHOWS
}

export function recordTipShown(userId: string, tip: string, now: number): void {
  const { counts } = readTips(userId)
  writeTips(userId, { last: now, counts: { ...counts, [tip]: (counts[tip] ?? 0) + 1 } })
}

/** The first tip keeps its distance to the tour as well. */
export function startTipsClock(userId: string, now: number): void {
  const tips = readTips(userId)
  if (tips.last === undefined) writeTips(userId, { ...tips, last: now })
}

function readTips(userId: string): TipsState {
  const stored = recordOf(deviceStorage.getJson(tipsStateKey(userId)))
  const counts = Object.entries(recordOf(stored.counts)).filter(([, count]) => typeof count === 'number')
  return {
    ...(typeof stored.last === 'number' && { last: stored.last }),
    counts: Object.fromEntries(counts) as Record<string, number>,
  }
}

function writeTips(userId: string, tips: TipsState): void {
  deviceStorage.setJson(tipsStateKey(userId), tips)
}

// ── Spotlights: a dot beside what is new, until it was opened or two weeks have passed ──

export const FEATURE_SPOTLIGHTS = {
  'video-factory': { paths: ['/videos'], expiresDays: 14 },
  'image-ref': { paths: ['/images'], expiresDays: 14 },
  'apikeys-redesign': { paths: ['/keys'], expiresDays: 14 },
  roleplay: { paths: ['/roles'], expiresDays: 14 },
  xuanxue: { paths: ['/xuanxue'], expiresDays: 14 },
  memory: { paths: ['/me/memory'], expiresDays: 14 },
} as const satisfies Record<string, { paths: readonly string[]; expiresDays: number }>

export type SpotlightFeature = keyof typeof FEATURE_SPOTLIGHTS

export const SPOTLIGHT_CHANGE_EVENT = 'qc:spotlight-change'

const DAY_MS = 86_400_000
const spotlightKey = (feature: SpotlightFeature, userId: string) => `qc.spotlight.${feature}.${userId}`

/** Asking for the first time starts the feature's two weeks. */
export function isFeatureSpotlightActive(
  feature: SpotlightFeature,
  userId: string | null | undefined,
  now = Date.now(),
): boolean {
  if (!userId) return false
  const key = spotlightKey(feature, userId)
  const { firstSeenAt, dismissedAt } = recordOf(deviceStorage.getJson(key))
  if (typeof firstSeenAt !== 'number') {
    deviceStorage.setJson(key, { firstSeenAt: now })
    return true
  }
  if (typeof dismissedAt === 'number') return false
  return now - firstSeenAt < FEATURE_SPOTLIGHTS[feature].expiresDays * DAY_MS
}

export function dismissFeatureSpotlight(
  feature: SpotlightFeature,
  userId: string | null | undefined,
  now = Date.now(),
): void {
  if (!userId) return
  const key = spotlightKey(feature, userId)
  const { firstSeenAt } = recordOf(deviceStorage.getJson(key))
  deviceStorage.setJson(key, {
    firstSeenAt: typeof firstSeenAt === 'number' ? firstSeenAt : now,
    dismissedAt: now,
  })
  globalThis.dispatchEvent?.(new CustomEvent(SPOTLIGHT_CHANGE_EVENT, { detail: { feature } }))
}

export function spotlightFeatureForPath(path: string): SpotlightFeature | null {
  const features = Object.keys(FEATURE_SPOTLIGHTS) as SpotlightFeature[]
  return (
    features.find(feature => (FEATURE_SPOTLIGHTS[feature].paths as readonly string[]).includes(path)) ?? null
  )
}
