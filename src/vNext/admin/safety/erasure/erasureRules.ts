import type { ErasureRequest, ErasureStatus } from '../../../core/api/types'

/** Text keys, in the order of the filter. */
export const ERASURE_STATUS_TEXT = {
  pending: '待领取',
  assigned: '已领取',
  erasing: '正在清理',
  failed: '清理待重试',
  completed: '注销已完成',
  cancelled: '申请已取消',
} as const satisfies Record<ErasureStatus, string>

export type ErasureFilter = ErasureStatus | ''

export const ERASURE_FILTERS: readonly ErasureFilter[] = [
  '',
  'pending',
  'assigned',
  'erasing',
  'failed',
  'completed',
  'cancelled',
]

const CLAIMABLE: readonly ErasureStatus[] = ['pending', 'assigned', 'failed', 'erasing']
const EXECUTABLE: readonly ErasureStatus[] = ['assigned', 'failed', 'erasing']

export const isClaimable = ({ status }: ErasureRequest): boolean => CLAIMABLE.includes(status)

export const isMine = ({ ownerUserId }: ErasureRequest, userId: string): boolean => ownerUserId === userId

export const isExecutable = (request: ErasureRequest, userId: string): boolean =>
  isMine(request, userId) && EXECUTABLE.includes(request.status)

const DAY_MS = 86_400_000
const MAX_DUE_DAYS = 30

/** When a request is to be dealt with, where nobody has said so yet. */
export function proposedDueTime({ dueAt }: ErasureRequest, now: number): number {
  const due = dueAt === null ? Number.NaN : Date.parse(dueAt)
  return Number.isNaN(due) ? now + DAY_MS : due
}

/** A moment as a field for date and time holds it: "2027-03-14T09:30", on this device's clock. */
export function toLocalDateTimeInput(time: number): string {
  const offset = new Date(time).getTimezoneOffset() * 60_000
  return new Date(time - offset).toISOString().slice(0, 16)
}

/** What a date field holds, as the backend takes it; null unless it lies within the next thirty days. */
export function dueAtFrom(localDateTime: string, now: number): string | null {
  const due = new Date(localDateTime)
  const wait = due.getTime() - now
  return wait > 0 && wait <= MAX_DUE_DAYS * DAY_MS ? due.toISOString() : null
}

export const MAX_NOTE = 500
const MIN_NOTE = 4

/** In characters as a reader counts them: an emoji is one. */
export const noteLength = (note: string): number => Array.from(note.trim()).length

/** Whether an erasure was confirmed as it must be: it cannot be undone. */
export function isConfirmed(requestId: string, confirmationId: string, note: string): boolean {
  const length = noteLength(note)
  return confirmationId === requestId && length >= MIN_NOTE && length <= MAX_NOTE
}

/** Requests that the queue has moved onto another page keep their place, and show what is newest of them. */
export function mergeRequests(
  listed: readonly ErasureRequest[],
  more: readonly ErasureRequest[],
): readonly ErasureRequest[] {
  return [...new Map([...listed, ...more].map(request => [request.id, request])).values()]
}
