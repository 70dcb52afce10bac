import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminAnnouncement, AdminNotice, BroadcastInput } from '../../../core/api/types'

/** An announcement or a notice; only announcements are acknowledged. */
export type Broadcast = AdminNotice & Partial<Pick<AdminAnnouncement, 'ackCount'>>

/** A way to reach all users. The texts are text keys. */
export interface BroadcastChannel {
  readonly kind: 'announcement' | 'notice'
  readonly maxContent: number
  readonly load: (api: QichuanApi) => Promise<Broadcast[]>
  readonly publish: (api: QichuanApi, input: BroadcastInput, key: string) => Promise<Broadcast>
  readonly retract: (api: QichuanApi, id: string) => Promise<Broadcast>
  /** In the idempotency key. */
  readonly actionName: string
  readonly texts: Readonly<Record<keyof typeof ANNOUNCEMENT_TEXTS, string>>
}

const ANNOUNCEMENT_TEXTS = {
  title: '公告',
  compose: '发布公告',
  titlePlaceholder: '如：系统维护通知',
  content: '公告内容',
  contentPlaceholder: '发布后全体用户下次打开 App 会弹窗展示；点「已收到」后不再提示',
  contentHint: '{n}/{max} 字 · 用户可在 App「消息中心」里回看历史公告',
  pictureHint:
    '海报、二维码、新版截图都行；上传后自动压到长边 1280，超过 2MB 会被拒。发布后不能单独换图，只能撤下重发',
  publish: '发布公告',
  noContent: '公告内容不能为空',
  publishTitle: '发布这条公告？',
  publishNamed: '发布后全体用户下次打开 App 都会看到弹窗：「{title}」，确认内容无误再发布。',
  publishUnnamed: '发布后全体用户下次打开 App 都会看到弹窗，确认内容无误再发布。',
  withPicture: '本条带 1 张配图。',
  published: '公告已发布，用户下次打开 App 会看到弹窗',
  empty: '还没有发布过公告',
  emptyHint: '在上方输入内容发布第一条公告',
  history: '历史公告',
  historyCards: '历史公告（卡片）',
  footnote: '「已确认」= 点过「已收到」的用户数；未确认的用户每次打开 App 都会再次弹出该公告',
  retractTitle: '撤下这条公告？',
  retractMessage: '撤下后不再向用户弹窗，也不出现在用户端历史里；管理台仍可回溯。此操作不可恢复为生效状态。',
  retracted: '公告已撤下',
} as const

const NOTICE_TEXTS = {
  title: '推送通知',
  compose: '发布推送通知',
  titlePlaceholder: '如：新模型上线',
  content: '通知内容',
  contentPlaceholder: '发布后出现在用户手机的系统通知栏；正在使用中的用户以应用内提示送达',
  contentHint: '{n}/{max} 字 · 通知不弹窗、无已读回执；重要内容（须用户确认）请发公告',
  pictureHint: '横图最好看（通知栏按宽幅裁）；只有装了新版 App 的用户能看到大图，老版本仍收到纯文字',
  publish: '发布通知',
  noContent: '通知内容不能为空',
  publishTitle: '发布这条通知？',
  publishNamed: '发布后会出现在用户手机的系统通知栏：「{title}」，已送达的无法撤回，确认内容无误再发布。',
  publishUnnamed: '发布后会出现在用户手机的系统通知栏，已送达的无法撤回，确认内容无误再发布。',
  withPicture: '本条带 1 张配图，会以通知栏大图样式展示。',
  published: '通知已发布，在线用户几分钟内会收到',
  empty: '还没有发布过推送通知',
  emptyHint: '在上方输入内容发布第一条通知',
  history: '历史通知',
  historyCards: '历史通知（卡片）',
  footnote: '触达面 = 新版 App（打开或后台存活）与网页在线用户；旧版 App 收不到，离线设备下次打开补投',
  retractTitle: '撤下这条通知？',
  retractMessage: '撤下只拦截还没收到的设备；已经出现在用户通知栏里的收不回来。管理台仍可回溯。',
  retracted: '通知已撤下',
} as const

/** Pops up for every user until they press "已收到". */
export const ANNOUNCEMENTS: BroadcastChannel = {
  kind: 'announcement',
  maxContent: 5000,
  load: api => api.admin.announcements(),
  publish: (api, input, key) => api.admin.createAnnouncement(input, key),
  retract: (api, id) => api.admin.retractAnnouncement(id),
  actionName: 'announcement-publish',
  texts: ANNOUNCEMENT_TEXTS,
}

/** Shows among the system's notifications; what a device has shown stays there. */
export const NOTICES: BroadcastChannel = {
  kind: 'notice',
  maxContent: 500,
  load: api => api.admin.notices(),
  publish: (api, input, key) => api.admin.createNotice(input, key),
  retract: (api, id) => api.admin.retractNotice(id),
  actionName: 'notice-send',
  texts: NOTICE_TEXTS,
}
