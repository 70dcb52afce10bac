import { demoUser } from '../../../core/demo/session'
import { demoPicture } from '../../media/pictures'
import type { InboxSlice, StoredFeedback } from '../types'

/** Newest first. */
export const DEMO_FEEDBACK: readonly StoredFeedback[] = [
  {
    id: 'fb-demo-001',
    userId: 'u-demo-01',
    userEmail: 'guest01@example.com',
    content: '手机上想删掉一条会话，长按没有反应，找了半天没找到删除在哪。能不能长按直接出菜单？',
    appVersion: '1.0.2',
    platform: 'android-app',
    userAgent:
      'Mozilla/5.0 (Linux; Android 15; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/138.0.0.0 Mobile Safari/537.36',
    hasDiag: true,
    hasScreenshot: false,
    createdAt: '2026-07-13T21:18:00+08:00',
  },
  {
    id: 'fb-demo-002',
    userId: 'u-demo-02',
    userEmail: 'guest02@example.com',
    content: '夜黛主题下，长表格右边几列被切掉了，要横着拖才看得到。截图在附件里，窗口宽度大约 1200。',
    appVersion: '1.0.1',
    platform: 'web',
    userAgent:
      'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/138.0.0.0 Safari/537.36',
    hasDiag: false,
    hasScreenshot: true,
    createdAt: '2026-07-12T09:47:00+08:00',
  },
  {
    id: 'fb-demo-003',
    userId: 'u-demo-01',
    userEmail: 'guest01@example.com',
    content: '希望导出会话时把生成的图片也带上。我每周要把讨论发给同事，现在得一张张另存。',
    appVersion: '1.0.2',
    platform: 'web',
    userAgent: null,
    hasDiag: false,
    hasScreenshot: false,
    createdAt: '2026-07-11T16:02:00+08:00',
  },
]

const ONE_PIXEL =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8/5+hHgAHggJ/PchI7wAAAABJRU5ErkJggg=='

const DIAGNOSTICS = JSON.stringify({
  reportVersion: 1,
  createdAt: '2026-07-13T21:17:40+08:00',
  app: { name: '1.0.2', code: 4 },
  device: {
    ua: DEMO_FEEDBACK[0]?.userAgent,
    platform: 'android-apk',
    screen: '1080x2400',
    lang: 'zh-CN',
    online: true,
  },
  errorCount: 1,
  logs: [
    { t: '2026-07-13T21:15:02+08:00', lv: 'event', src: 'app', msg: '启动 v1.0.2 (APK)' },
    {
      t: '2026-07-13T21:16:48+08:00',
      lv: 'error',
      src: 'promise',
      msg: 'Failed to fetch',
      stack: 'TypeError: Failed to fetch\n    at async loadConversations',
    },
  ],
})

export const inboxSeeds = (): InboxSlice => ({
  feedback: [...DEMO_FEEDBACK],
  feedbackShots: new Map([['fb-demo-002', ONE_PIXEL]]),
  feedbackDiag: new Map([['fb-demo-001', DIAGNOSTICS]]),
  feedbackReplies: new Map([
    [
      'fb-demo-001',
      [
        {
          id: 'fbr-demo-001',
          content: '已收到，会话抽屉每行「⋯」里可以删除；下版会补长按直达入口，感谢反馈！',
          createdAt: '2026-07-30T10:00:00.000Z',
          authorEmail: demoUser.email,
        },
      ],
    ],
  ]),
  userFeedbackSeenAt: '',
  adminFeedbackSeenAt: '',
  userNoticesSeenAt: '',
  adminFeedbackReads: new Map(),
  notices: [
    {
      id: 'nt-demo-001',
      title: '模型 Nano Banana 已上线',
      content: '文生图新增 Nano Banana 模型，每张 ¥0.30，可在文生图页选择。',
      status: 'published',
      imageUrl: demoPicture('coast'),
      createdAt: '2026-08-07T10:00:00+08:00',
      updatedAt: '2026-08-07T10:00:00+08:00',
    },
    {
      id: 'nt-demo-002',
      title: null,
      content: '今晚 23:00–23:30 例行维护，其间可能出现短暂的回答中断，已扣费会自动退回。',
      status: 'published',
      imageUrl: null,
      createdAt: '2026-08-05T18:30:00+08:00',
      updatedAt: '2026-08-05T18:30:00+08:00',
    },
    {
      id: 'nt-demo-003',
      title: '充值订单可以自己查了',
      content: '钱包页新增「充值记录」，付款没到账时可以在那里找到订单号。',
      status: 'published',
      imageUrl: null,
      createdAt: '2026-08-03T09:12:00+08:00',
      updatedAt: '2026-08-03T09:12:00+08:00',
    },
    {
      id: 'nt-demo-004',
      title: '这条已撤下',
      content: '撤下的通知用户侧立刻不可见，管理台仍留档。',
      status: 'retracted',
      imageUrl: null,
      createdAt: '2026-08-02T15:00:00+08:00',
      updatedAt: '2026-08-02T15:40:00+08:00',
    },
  ],
  announcements: [
    {
      id: 'ann-demo-2',
      title: '欢迎体验栖川',
      content:
        '这是演示公告：点「已收到」后不再弹出；点空白处或返回关闭，下次打开还会提示。历史公告可在「消息中心」查看。',
      status: 'published',
      imageUrl: demoPicture('hills'),
      createdAt: '2026-07-16T10:00:00.000Z',
      updatedAt: '2026-07-16T10:00:00.000Z',
      ackCount: 2,
    },
    {
      id: 'ann-demo-1',
      title: null,
      content: '栖川内测持续进行中，遇到问题欢迎在「反馈与建议」告诉我们。',
      status: 'published',
      imageUrl: null,
      createdAt: '2026-07-12T09:00:00.000Z',
      updatedAt: '2026-07-12T09:00:00.000Z',
      ackCount: 5,
    },
    {
      id: 'ann-demo-0',
      title: null,
      content: '旧演示公告（已撤下）：撤下后用户端不再展示，管理台历史仍可回溯。',
      status: 'retracted',
      imageUrl: null,
      createdAt: '2026-07-10T09:00:00.000Z',
      updatedAt: '2026-07-12T09:00:00.000Z',
      ackCount: 5,
    },
  ],
  announcementAcks: new Set(['ann-demo-1']),
})
