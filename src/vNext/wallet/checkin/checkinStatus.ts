import type { QichuanApi } from '../../core/api/QichuanApi'
import type { CheckinClaim, CheckinStatus } from '../../core/api/types'
import { API_ERROR_CODES, isApiError } from '../../core/errors'
import { serverNow } from '../../core/serverClock'

const MINUTE_MS = 60_000
const DAY_MS = 24 * 60 * MINUTE_MS

/** The backend's day, which begins at midnight in UTC+8; here a minute later, as clocks differ. */
export const checkinDay = (): number => Math.floor((serverNow() + DAY_MS / 3 - MINUTE_MS) / DAY_MS)

/** Whether the check-in of that day is still open; a status of an earlier day says nothing of it. */
export const isCheckinDue = ({ checkedToday, today }: CheckinStatus, day: number): boolean =>
  !checkedToday || Date.parse(today) / DAY_MS < day

/** Null where the backend knows no check-in. */
export async function loadCheckinStatus({ checkin }: QichuanApi): Promise<CheckinStatus | null> {
  try {
    return await checkin.status()
  } catch (error) {
    if (isApiError(error) && error.code === API_ERROR_CODES.NOT_FOUND) return null
    throw error
  }
}

/** Text key of what is told after a claim was answered. */
export function claimNotice({ granted, alreadyChecked, reason }: CheckinClaim): string {
  if (granted) return alreadyChecked ? '今天已经签过了' : '已到账'
  return reason === 'disabled' ? '签到暂未开放' : '今日名额已满，明天再来'
}
