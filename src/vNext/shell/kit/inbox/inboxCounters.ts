/*
 * Keeps unread numbers in module-level maps and lets React components follow them through
 * useSyncExternalStore. Polled summaries and read marks build a full set of counters, which is
 * stored and announced only if a field differs. Administrators' feedback is a separate number per
 * user but shares the same subscribers. Two counters of read actions let a caller compare the
 * value from before a request with the one after it, and so notice that its answer is outdated.
 */
import { useSyncExternalStore } from 'react'
import type { InboxPollResult } from '../../../core/api/types'

// Unread counts behind the red dots: in memory, per user, fed by the poller.

export interface InboxCounters {
  readonly replyUnread: number
  readonly latestReplyAt: string | null
  readonly noticeUnread: number
}

type UserId = string | null | undefined

/**
 * Shared by all users without an entry; updates build new objects and never change this one.
 */
const NOTHING_UNREAD: InboxCounters = { replyUnread: 0, latestReplyAt: null, noticeUnread: 0 }
const counters = new Map<string, InboxCounters>()
const adminFeedback = new Map<string, number>()
const subscribers = new Set<() => void>()
let timesRead = 0
let timesFeedbackRead = 0

export function subscribeInbox(subscriber: () => void): () => void {
  subscribers.add(subscriber)
  return () => subscribers.delete(subscriber)
}

/**
 * Replaces all three fields: a summary without noticeUnread sets that count to 0 rather than
 * keeping the old one.
 */
export function applyInboxSummary(
  userId: string,
  summary: Pick<InboxPollResult, 'feedbackUnread' | 'latestReplyAt'> & { readonly noticeUnread?: number },
): void {
  replaceCounters(userId, {
    replyUnread: summary.feedbackUnread,
    latestReplyAt: summary.latestReplyAt,
    noticeUnread: summary.noticeUnread ?? 0,
  })
}

/** Rises whenever something was read. A poll that began before knows nothing of it. */
export const countTimesRead = (): number => timesRead

export function markRepliesRead(userId: string): void {
  // Rises even if the count is already 0, since a poll under way may still bring an older, higher
  // one.
  timesRead += 1
  replaceCounters(userId, { ...readCounters(userId), replyUnread: 0 })
}

export function markNoticesRead(userId: string): void {
  timesRead += 1
  replaceCounters(userId, { ...readCounters(userId), noticeUnread: 0 })
}

/** How much feedback of all users waits for an administrator. */
export function setAdminFeedbackUnread(userId: string, count: number): void {
  // A user without an entry reads as 0, so a first count of 0 is neither stored nor announced.
  if (getAdminFeedbackUnread(userId) === count) return
  adminFeedback.set(userId, count)
  notify()
}

/** The same for what administrators read. */
export const countTimesFeedbackRead = (): number => timesFeedbackRead

/**
 * Takes what is still unread, which need not be 0.
 */
export function markAdminFeedbackRead(userId: string, left: number): void {
  timesFeedbackRead += 1
  setAdminFeedbackUnread(userId, left)
}

/** Forgets the counts of one user, or of all. */
export function clearInboxCounters(userId?: string | null): void {
  if (userId) {
    counters.delete(userId)
    adminFeedback.delete(userId)
  } else {
    counters.clear()
    adminFeedback.clear()
  }
  // Runs even if nothing was held; the hooks compare their numbers and render again only on a
  // difference.
  notify()
}

export const getFeedbackReplyUnread = (userId: UserId): number => readCounters(userId).replyUnread
export const getNoticeUnread = (userId: UserId): number => readCounters(userId).noticeUnread
export const getAdminFeedbackUnread = (userId: UserId): number => (userId && adminFeedback.get(userId)) || 0

export const useFeedbackReplyUnread = (userId: UserId): number =>
  useSyncExternalStore(subscribeInbox, () => getFeedbackReplyUnread(userId))
export const useNoticeUnread = (userId: UserId): number =>
  useSyncExternalStore(subscribeInbox, () => getNoticeUnread(userId))
/**
 * Follows the sum alone: going from 2 replies and 1 notice to 1 and 2 stays at 3 and causes no
 * render.
 */
export const useInboxUnreadTotal = (userId: UserId): number =>
  useSyncExternalStore(subscribeInbox, () => getFeedbackReplyUnread(userId) + getNoticeUnread(userId))
export const useAdminFeedbackUnread = (userId: UserId): number =>
  useSyncExternalStore(subscribeInbox, () => getAdminFeedbackUnread(userId))

function readCounters(userId: UserId): InboxCounters {
  return (userId && counters.get(userId)) || NOTHING_UNREAD
}

function replaceCounters(userId: string, next: InboxCounters): void {
  const current = readCounters(userId)
  const isSame =
    current.replyUnread === next.replyUnread &&
    current.latestReplyAt === next.latestReplyAt &&
    current.noticeUnread === next.noticeUnread
  if (isSame) return
  // Must precede notify, because subscribers read the counters back while they are called.
  counters.set(userId, next)
  notify()
}

function notify(): void {
  // Goes through a copy, so that subscribing or unsubscribing during the round does not change who
  // is called in it.
  for (const subscriber of [...subscribers]) subscriber()
}
