// @vitest-environment jsdom
import { expect, it, vi } from 'vitest'
import type { QichuanApi } from '../../../../core/api/QichuanApi'
import type { ModeratedMessage, ModeratedVideo, Page } from '../../../../core/api/types'
import { openTestPage } from '../../../../testing/openTestPage'
import { openTestPart } from '../../../../testing/openTestPart'
import { moderatedVideo, moderationEvent } from '../../../../testing/records/safety'
import { userRef } from '../../../../testing/records/userRefs'
import { AdminContentMonitorPage } from '../AdminContentMonitorPage'
import { ModerationThumbnail } from '../ModerationThumbnail'
import { ConversationText } from './ConversationText'
import { ImageHistory } from './ImageHistory'
import { VideoHistory } from './VideoHistory'

it('opens where the event belongs, and tells when that is gone', async () => {
  const page = await openTestPage(<AdminContentMonitorPage />)
  const buttons = () => [...page.element.querySelectorAll('button')].filter(b => b.textContent === '查看记录')
  await page.perform(() => buttons()[2]?.click())
  expect(page.find('[role=dialog]').getAttribute('aria-label')).toBe('阿澄 的使用记录')
  expect(page.find('温室里的密室').getAttribute('aria-pressed')).toBe('true')
  await page.until('管家在温室里发现一具尸体')
  await page.press('Escape')

  await page.perform(() => buttons()[3]?.click())
  expect(page.find('视频').getAttribute('aria-selected')).toBe('true')
  await page.press('Escape')

  await page.perform(() => buttons()[5]?.click())
  expect(page.find('[role=dialog]').textContent).toContain('会话已被用户删除')
})

it('shows what is left of the pictures of a message', async () => {
  const message: ModeratedMessage = {
    id: 'm',
    role: 'user',
    text: '',
    imageCount: 3,
    images: [{ id: 'kept', mime: 'image/png' }],
    files: ['合同.pdf'],
    genImages: [],
    modelId: null,
    status: 'cancelled',
    createdAt: '2026-07-01T00:00:00Z',
  }
  const part = await openTestPart(<ConversationText conversationId="c" />, {
    admin: {
      moderationConversation: async id => ({
        conversation: { id, title: '', archived: false, updatedAt: message.createdAt, user: userRef() },
        messages: [message],
        messagesTruncated: true,
      }),
      moderationImage: async () => Promise.reject(new Error('gone')),
    },
  })
  expect(part.text()).toContain('仅显示最新 2000 条')
  expect(part.text()).toMatch(/已取消图已清理图片 ×2（旧消息无预览）合同\.pdf$/)
})

it.each([
  ['image/png', { target: '_blank', rel: 'noopener noreferrer' }],
  // It would run its scripts in the name of the administrator.
  ['image/svg+xml;charset=utf-8', { download: 'x.svg' }],
])('opens a picture of %s safely', async (type, expected) => {
  Object.assign(URL, { createObjectURL: () => 'blob:x', revokeObjectURL: () => {} })
  const part = await openTestPart(<ModerationThumbnail imageId="x" />, {
    admin: { moderationImage: async () => new Blob(['<svg/>'], { type }) },
  })
  await part.until(() => part.has('查看原图'))
  const link = part.find('查看原图')
  const { target, rel, download } = link as HTMLAnchorElement
  expect({ target, rel, download }).toEqual({ target: '', rel: '', download: '', ...expected })
})

it('says of pictures without a copy that they are gone, unless they were refused', async () => {
  const events = vi.fn<QichuanApi['admin']['moderationEvents']>(async () => ({
    items: (['block', 'flag', 'pass'] as const).map(action =>
      moderationEvent({ id: action, action, content: action, matched: [], images: [], category: null }),
    ),
    nextCursor: null,
  }))
  const part = await openTestPart(<ImageHistory userId="u" />, { admin: { moderationEvents: events } })
  expect(part.text().match(/图已过期或未生成/g)).toHaveLength(2)
  expect(events).toHaveBeenCalledWith({ userId: 'u', kind: 'imggen', limit: 20, cursor: undefined })
})

it('lists video jobs once each, with what became of the money', async () => {
  const job = (id: string, vary: Partial<ModeratedVideo>) =>
    moderatedVideo({ id, prompt: id, errorMessage: null, errorCode: null, videoId: null, ...vary })
  const first = [
    job('a', { status: 'failed', errorCode: 'UPSTREAM_ERROR' }),
    job('b', { status: 'succeeded', errorMessage: '不该出现', costMicrounits: 1_200_000 }),
  ]
  const videos = vi.fn(async (_: string, query?: { cursor?: string | undefined }) => {
    if (!query?.cursor) return { items: first, nextCursor: 'further' }
    const next = job('c', { status: 'rejected', errorCode: 'SOMETHING_NEW' })
    return { items: [...first, next, next], nextCursor: null }
  })
  const part = await openTestPart(<VideoHistory userId="u" />, { admin: { moderationUserVideos: videos } })
  await part.click('加载更多')
  const jobs = [...part.element.querySelectorAll('article')].map(job => job.textContent)
  expect(jobs).toHaveLength(3)
  expect(jobs[0]).toMatch(/生成失败已退款a上游临时故障，任务未建立$/)
  expect(jobs[1]).toMatch(/已出片¥1\.20b$/)
  expect(jobs[2]).toMatch(/提交被拒未扣费cSOMETHING_NEW$/)
  expect(part.text()).toContain('已经到底了')
})

it('does not call it the end when the backend says nothing of further videos', async () => {
  const answer = { items: [moderatedVideo()] } as unknown as Page<ModeratedVideo>
  const part = await openTestPart(<VideoHistory userId="u" />, {
    admin: { moderationUserVideos: async () => answer },
  })
  expect(part.text()).toContain('当前服务未返回分页信息，较早记录可能未显示')
})
