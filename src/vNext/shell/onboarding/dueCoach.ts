import { canShowTipNow, isCoachPending, isTipsMuted, tipBelowLimit } from '../kit/guides/marks'
import { isWelcomeTourShown } from './coachScreen'
import { COACH_MARKS_BY_ROUTE, type CoachScript, type CoachTip, TIPS_BY_ROUTE } from './coachSections'

export type DueCoach =
  | { readonly kind: 'section'; readonly script: CoachScript }
  | { readonly kind: 'tip'; readonly tip: CoachTip }
  /** There is something, but not now. */
  | { readonly kind: 'waiting' }

const WAITING: DueCoach = { kind: 'waiting' }

/** What a page still has to explain to this user: sections first, and no tip before they are through. */
export function dueCoach(userId: string, path: string, now: number): DueCoach | null {
  if (isTipsMuted(userId)) return null
  const pending = (COACH_MARKS_BY_ROUTE[path] ?? []).filter(({ id }) => isCoachPending(userId, id))
  if (pending.length > 0) {
    const script = isWelcomeTourShown() ? undefined : pending.find(({ gate }) => gate())
    return script ? { kind: 'section', script } : WAITING
  }
  const tip = TIPS_BY_ROUTE[path]?.find(({ id }) => tipBelowLimit(userId, id))
  if (!tip || !canShowTipNow(userId, now)) return null
  return isWelcomeTourShown() ? WAITING : { kind: 'tip', tip }
}
