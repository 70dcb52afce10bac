// @vitest-environment jsdom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { Notice } from '../../../core/api/types'
import { generationTasksKey, replySeenKey } from '../../../core/storage/keys'
import {
  addGenerationNoticeListener,
  applyInboxSummary,
  clearInboxCounters,
  deliverNotices,
  dropGenerationTaskCache,
  GENERATION_NOTICE_DEDUP_MS,
  getFeedbackReplyUnread,
  getNoticeUnread,
  listGenerationTasks,
  markNoticesRead,
  notifyFeedbackReply,
  notifyGenerationTask,
  readNoticesAfter,
  registerGenerationTask,
  removeGenerationTask,
  resetGenerationTaskState,
  resetUserTransientState,
  setGenerationWatcher,
  shouldNotifyGenerationTask,
  subscribeInbox,
} from '.'

const MINUTE = 60_000
/**
 * Filled by FakeNotification and emptied between tests, so a test sees what it showed itself.
 */
const shown: { title: string; body: string; tag: string }[] = []
/** How many more notifications the browser shows before it refuses. */
let patience = Number.POSITIVE_INFINITY

/**
 * Replaces the browser's class, because showInBrowser constructs a Notification only where
 * permission reads 'granted'.
 */
class FakeNotification {
  static permission = 'granted'
  constructor(title: string, { body = '', tag = '' }: NotificationOptions) {
    // The check comes before the decrement: with patience 1, the first call passes and leaves 0,
    // and the second throws. showSystemNotification catches the throw and resolves to false, which
    // is how a test gets a refusal.
    if (patience-- <= 0) throw new TypeError('Illegal constructor')
    shown.push({ title, body, tag })
  }
}

/**
 * isPageHidden reads this getter anew on every call, so a test may switch in the middle.
 * restoreAllMocks takes the spy away again.
 */
const setHidden = (isHidden: boolean) =>
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(isHidden ? 'hidden' : 'visible')

// Tasks, recent notices, watchers and counters live in module variables that outlast a test.
// Without these resets, a notice from one test could silence the same notice in the next, as the
// clock starts at the same instant each time.
beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-09-08T00:00:00Z') })
  vi.stubGlobal('Notification', FakeNotification)
  localStorage.clear()
  resetGenerationTaskState()
  clearInboxCounters()
  shown.length = 0
  patience = Number.POSITIVE_INFINITY
  setHidden(false)
  // A page other than the '/videos' of the notices below; on their own route a visible page would
  // tell listeners nothing.
  location.hash = '#/chat'
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

describe('generation tasks', () => {
  it('drop images after ten minutes, however often they are registered again', () => {
    registerGenerationTask('u1', 'image', 'i1')
    registerGenerationTask('u1', 'video', 'v1')
    vi.advanceTimersByTime(6 * MINUTE)
    registerGenerationTask('u1', 'image', 'i1')
    // Makes the next listing read from localStorage, which shows that the stored entry kept its
    // first registeredAt.
    dropGenerationTaskCache('u1')
    expect(listGenerationTasks('u1').map(({ id }) => id)).toEqual(['i1', 'v1'])

    // Six and four minutes make exactly 600,000 ms since the first registration, and the limit
    // itself already counts as expired. Had the second registration restarted the clock, the image
    // would be four minutes old and still listed.
    vi.advanceTimersByTime(4 * MINUTE)
    expect(listGenerationTasks('u1').map(({ id }) => id)).toEqual(['v1'])
    expect(localStorage.getItem(generationTasksKey('u1'))).not.toContain('i1')
    // The second removal finds nothing and answers false, so one caller alone may announce the
    // task.
    expect([removeGenerationTask('u1', 'v1'), removeGenerationTask('u1', 'v1')]).toEqual([true, false])
    expect(localStorage.getItem(generationTasksKey('u1'))).toBeNull()
  })

  it('read only entries that make sense', () => {
    const at = Date.now()
    // The first entry lacks registeredAt and takes submittedAt instead. The second has no
    // submittedAt, and the last two are no objects, so all three are dropped.
    const entries = [{ id: 'v1', kind: 'video', submittedAt: at }, { id: 'v2', kind: 'video' }, null, 'x']
    localStorage.setItem(generationTasksKey('u1'), JSON.stringify(entries))
    expect(listGenerationTasks('u1')).toEqual([
      { id: 'v1', kind: 'video', submittedAt: at, registeredAt: at },
    ])
  })

  it('are no news to the user who looks at their studio', () => {
    expect(shouldNotifyGenerationTask('u1', 'image')).toBe(false)
    registerGenerationTask('u1', 'image', 'i1')
    setGenerationWatcher('u1', 'image', true)
    expect(shouldNotifyGenerationTask('u1', 'image')).toBe(false)
    // A user who stops watching clears only their own mark, so u1 still counts as watching and the
    // answer below turns true through the hidden page.
    setGenerationWatcher('u2', 'image', false)
    setHidden(true)
    expect(shouldNotifyGenerationTask('u1', 'image')).toBe(true)
  })
})

describe('notifyGenerationTask', () => {
  const notice = {
    userId: 'u1',
    kind: 'video',
    title: '完成',
    body: '视频生成完成',
    route: '/videos',
  } as const

  it('says the same thing once in eight seconds, and nothing to other users', async () => {
    const heard = vi.fn()
    // Both users share one mock, so a notice that leaked to u2 would raise the count.
    const stops = [addGenerationNoticeListener('u1', heard), addGenerationNoticeListener('u2', heard)]
    await notifyGenerationTask(notice)
    // At 7,999 ms the repeat is swallowed, and it does not renew the stored time. One more
    // millisecond makes 8,000 since the first notice, and the same text is told again.
    vi.advanceTimersByTime(GENERATION_NOTICE_DEDUP_MS - 1)
    await notifyGenerationTask(notice)
    expect(heard).toHaveBeenCalledTimes(1)
    vi.advanceTimersByTime(1)
    await notifyGenerationTask(notice)
    expect(heard).toHaveBeenCalledTimes(2)

    location.hash = '#/videos?tab=mine'
    // A new body gets past the repeat check, so the silence here is owed to the route, which
    // matches in spite of the query.
    await notifyGenerationTask({ ...notice, body: '另一个' })
    expect(heard).toHaveBeenCalledTimes(2)
    for (const stop of stops) stop()
  })

  it('keeps the details off the lock screen, and waits in the page when it cannot show there', async () => {
    const heard = vi.fn()
    const stop = addGenerationNoticeListener('u1', heard)
    setHidden(true)
    patience = 1
    await notifyGenerationTask(notice)
    expect(shown).toEqual([
      { title: '栖川', body: '生成任务状态已更新，请打开栖川查看', tag: 'qc-gen-video' },
    ])
    expect(heard).not.toHaveBeenCalled()
    // Patience is used up, so this notification is refused and the listener hears of it instead.
    await notifyGenerationTask({ ...notice, body: '另一个' })
    expect(heard).toHaveBeenCalledTimes(1)
    stop()
  })
})

describe('inbox', () => {
  // The blank title forces the headline to come from the content. Its 40th character is an emoji
  // of two UTF-16 units, which a plain slice at 40 would cut in half.
  const notice = (n: number): Notice => ({
    id: `n${n}`,
    title: ' ',
    content: `${'字'.repeat(39)}😀尾`,
    imageUrl: null,
    createdAt: `2026-09-0${n}`,
  })

  it('tells subscribers of changes alone', () => {
    const heard = vi.fn()
    const stop = subscribeInbox(heard)
    const summary = { feedbackUnread: 2, latestReplyAt: '2026-09-08', noticeUnread: 1 }
    applyInboxSummary('u1', summary)
    // Equal values in a new object: counters are compared field by field, so nobody is told. The
    // second markNoticesRead changes nothing either, which leaves two calls.
    applyInboxSummary('u1', { ...summary })
    markNoticesRead('u1')
    markNoticesRead('u1')
    expect(heard).toHaveBeenCalledTimes(2)
    expect([getFeedbackReplyUnread('u1'), getNoticeUnread('u1'), getFeedbackReplyUnread('u2')]).toEqual([
      2, 0, 0,
    ])
    resetUserTransientState('u1', 'u1')
    expect(getFeedbackReplyUnread('u1')).toBe(2)
    resetUserTransientState('u1', null)
    expect(getFeedbackReplyUnread('u1')).toBe(0)
    stop()
  })

  it('moves the cursor no further than what was shown', async () => {
    const toast = vi.fn()
    setHidden(true)
    patience = 1
    // The first notice is shown and moves the cursor; the second is refused, which ends the round
    // before the third is tried.
    expect(await deliverNotices([notice(1), notice(2), notice(3)], toast)).toBe(false)
    expect(shown).toMatchObject([{ title: '栖川通知', tag: 'qc-notice-n1' }])
    expect(readNoticesAfter()).toBe('2026-09-01')

    setHidden(false)
    expect(await deliverNotices([notice(2), notice(3)], toast)).toBe(true)
    expect(toast).toHaveBeenCalledWith(`收到通知：${'字'.repeat(39)}😀`)
    expect(readNoticesAfter()).toBe('2026-09-03')

    // What another tab has told since this one asked.
    toast.mockClear()
    expect(await deliverNotices([notice(3), notice(4)], toast)).toBe(true)
    expect(toast).toHaveBeenCalledTimes(1)
  })

  it('tells of all notices that were published in the same moment', async () => {
    const toast = vi.fn()
    // The second has the time that this round has just written as its cursor, and a cursor set by
    // the round itself hides nothing.
    await deliverNotices([notice(1), { ...notice(1), id: 'twin' }], toast)
    expect(toast).toHaveBeenCalledTimes(2)
  })

  it('announces a reply once, and tries again when it could not', async () => {
    const reply = { feedbackUnread: 1, latestReplyAt: '2026-09-08T00:00:00Z' }
    setHidden(true)
    // A refusal returns before the seen time is stored, so the same reply can be announced later.
    patience = 0
    await notifyFeedbackReply(reply, 'u1')
    expect(localStorage.getItem(replySeenKey('u1'))).toBeNull()
    patience = 5
    await notifyFeedbackReply(reply, 'u1')
    await notifyFeedbackReply(reply, 'u1')
    expect(shown).toHaveLength(1)
  })

  // In UTC these are 23:30 the day before, midnight itself and 01:00. Compared as text, the first
  // would wrongly pass for new and the last for old.
  it.each([
    ['2026-09-08T07:30:00+08:00', false],
    ['2026-09-08T08:00:00+08:00', false],
    ['2026-09-07T20:00:00-05:00', true],
  ])('takes a reply of %s for new after one of midnight UTC: %s', async (latestReplyAt, isNew) => {
    localStorage.setItem(replySeenKey('u1'), '2026-09-08T00:00:00Z')
    setHidden(true)
    await notifyFeedbackReply({ feedbackUnread: 1, latestReplyAt }, 'u1')
    expect(shown).toHaveLength(isNew ? 1 : 0)
  })
})
