import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminNotice, BroadcastInput } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { pictureOf } from '../../shared/broadcasts'
import { textOrNull } from '../../shared/textOrNull'
import { isPictureDataUrl } from './pictures'

const MAX_NOTICE = 500

/** Announcements, which users acknowledge, and notices, which are pushed to them. */
export function createBroadcastOperations(context: DemoContext) {
  const { state, nowText, begin, adminRead, write, writeOnce } = context

  function broadcast({ title, image }: BroadcastInput, content: string, badImageCode: string) {
    if (image && !isPictureDataUrl(image)) {
      throw refusal(400, badImageCode, '配图必须是 jpeg/png/webp 格式的图片')
    }
    const now = nowText()
    return {
      id: randomUuid(),
      title: textOrNull(title),
      content,
      status: 'published',
      imageUrl: image || null,
      createdAt: now,
      updatedAt: now,
    } satisfies AdminNotice
  }

  function retract<Entry extends AdminNotice>(list: readonly Entry[], entryId: string, what: string): Entry {
    const entry = list.find(({ id }) => id === entryId)
    if (!entry) throw notFoundError(what)
    return Object.assign(entry, { status: 'retracted', updatedAt: nowText() })
  }

  return {
    announcements: () => adminRead(() => state.announcements, { emptyValue: [] }),

    createAnnouncement: (input, key) =>
      writeOnce('admin.announcement.create', key, input, () => {
        const content = input.content.trim()
        if (content === '') throw refusal(400, 'EMPTY_ANNOUNCEMENT', '公告内容不能为空')
        const created = { ...broadcast(input, content, 'INVALID_ANNOUNCEMENT_IMAGE'), ackCount: 0 }
        state.announcements = [created, ...state.announcements]
        return created
      }),

    retractAnnouncement: id => write(() => retract(state.announcements, id, '公告')),

    async announcementImageContent(id) {
      await begin('admin.announcementImageContent')
      return pictureOf(state.announcements, id, '公告')
    },

    notices: () => adminRead(() => state.notices, { emptyValue: [] }),

    createNotice: (input, key) =>
      writeOnce('admin.notice.create', key, input, () => {
        const content = input.content.trim()
        if (content === '') throw refusal(400, 'EMPTY_NOTICE', '通知内容不能为空')
        if (content.length > MAX_NOTICE) {
          throw refusal(400, 'NOTICE_TOO_LONG', `通知内容最长 ${MAX_NOTICE} 字`)
        }
        const created = broadcast(input, content, 'INVALID_NOTICE_IMAGE')
        state.notices = [created, ...state.notices]
        return created
      }),

    retractNotice: id => write(() => retract(state.notices, id, '通知')),

    async noticeImageContent(id) {
      await begin('admin.noticeImageContent')
      return pictureOf(state.notices, id, '通知')
    },
  } satisfies Partial<QichuanApi['admin']>
}
