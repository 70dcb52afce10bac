/*
 * Works out daily check-ins and their streak from the stored records, without storing anything
 * itself. The status view builds on `checkinOfToday`, so the amount it shows is the one that
 * function computes.
 */
import type { CheckinStatus } from '../../../core/api/types'
import { addBusinessDays, businessDay } from '../../engine/days'
import type { CheckinRecord, DemoState } from '../../state/types'

const FULL_STREAK = 7

const recordOf = ({ checkins }: DemoState, day: string) => checkins.find(record => record.day === day)

/**
 * A daily amount of 0 closes check-ins even while the policy is enabled.
 */
export const isCheckinOpen = ({ checkinPolicy }: DemoState) =>
  checkinPolicy.enabled && checkinPolicy.dailyMicrounits > 0

/** Today's check-in, or the one that is still due. */
export function checkinOfToday(state: DemoState, now: number): CheckinRecord {
  const day = businessDay(now)
  const made = recordOf(state, day)
  // A check-in already made keeps its amount, whatever the policy says now.
  if (made) return made
  // A missed day counts as 0, so the streak starts again at 1.
  const before = recordOf(state, addBusinessDays(day, -1))?.streak ?? 0
  // After 6 comes 7, which earns the multiplied amount; after 7 a new round starts at 1.
  const streak = before < FULL_STREAK ? before + 1 : 1
  const { dailyMicrounits, day7Multiplier } = state.checkinPolicy
  return {
    day,
    amountMicrounits: streak >= FULL_STREAK ? dailyMicrounits * day7Multiplier : dailyMicrounits,
    streak,
  }
}

export function checkinStatusView(state: DemoState, now: number): CheckinStatus {
  const { day: today, amountMicrounits, streak } = checkinOfToday(state, now)
  return {
    enabled: isCheckinOpen(state),
    today,
    checkedToday: recordOf(state, today) !== undefined,
    streak,
    nextAmountMicrounits: amountMicrounits,
    day7Multiplier: state.checkinPolicy.day7Multiplier,
    week: Array.from({ length: 7 }, (_, index) => {
      // Index 0 is six days ago and index 6 is today, so the week runs oldest first.
      const day = addBusinessDays(today, index - 6)
      const record = recordOf(state, day)
      return { day, checked: record !== undefined, amountMicrounits: record?.amountMicrounits ?? null }
    }),
  }
}
