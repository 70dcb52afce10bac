// A Chinese text is its own key. Only the dotted keys, which give one Chinese word several
// English ones, need a Chinese entry.
export const ZH_BOOT_TEXTS = {
  'common.language': '界面语言',
} as const satisfies Readonly<Record<string, string>>

export const ZH_CHAT_TEXTS = {
  'cv.duplicateConversation': '复制',
  'cv.effortOff': '关闭',
} as const satisfies Readonly<Record<string, string>>

export const ZH_CHAT_HOME_TEXTS = {
  'ch.openWeights': '开源',
} as const satisfies Readonly<Record<string, string>>

export const ZH_ADMIN_SUPPLY_TEXTS = {
  'asu.groupBy': '分组',
  'asu.defaultKind.chat': '聊天',
  'asu.defaultKind.image': '生图',
  'asu.defaultKind.video': '生视频',
  'asu.defaultKind.roleplay': '酒馆',
  'asu.unitMillionTokens': '百万 tokens',
  'asu.unitImage': '张',
  'asu.unitSecond': '秒',
  'asu.unitKchar': '千字',
  'asu.turnOff': '关闭',
} as const satisfies Readonly<Record<string, string>>

export const ZH_ADMIN_OPS_TEXTS = {
  'aop.avatarAdmin': '管',
  'aop.avatarOperator': '协',
  'aop.thUser': '用户',
  'aop.adjust': '调账',
  'aop.inviteCodeFallback': '邀请码',
  'aop.inviteCodesTitle': '邀请码',
  'aop.webSearchCount': '联网查询',
  'aop.avsTier': '档位',
  'aop.avsVideo': '成片',
  'aop.hidePreset': '隐藏',
  'aop.publishPreset': '上架',
  'aop.scene': '场景',
  'aop.command': '指令',
} as const satisfies Readonly<Record<string, string>>

export const ZH_ADMIN_CONTENT_TEXTS = {
  'act.searchKeyField': 'API Key',
  'act.publish': '发布',
  'act.redeemCodesTitle': '充值码',
  'act.thUser': '用户',
} as const satisfies Readonly<Record<string, string>>

export const ZH_ADMIN_ROLEPLAY_TEXTS = {
  'arp.characters': '角色',
} as const satisfies Readonly<Record<string, string>>

export const ZH_ACCOUNT_TEXTS = {
  'acc.deviceSignOut': '下线',
  'acc.modelOffline': '下线',
  'acc.keyDisabledToast': '已禁用',
  'acc.endpointSection': '接入地址',
  'acc.keyQuotaCol': '额度',
  'acc.announcementFallbackTitle': '公告',
  'acc.noticeFallbackTitle': '通知',
} as const satisfies Readonly<Record<string, string>>

export const ZH_WALLET_TEXTS = {
  'wcon.apiKeyField': 'API 密钥',
} as const satisfies Readonly<Record<string, string>>

/** The Chinese of every dotted key. */
export const ZH_DICTIONARY: Readonly<Record<string, string>> = {
  ...ZH_BOOT_TEXTS,
  ...ZH_CHAT_TEXTS,
  ...ZH_CHAT_HOME_TEXTS,
  ...ZH_ADMIN_SUPPLY_TEXTS,
  ...ZH_ADMIN_OPS_TEXTS,
  ...ZH_ADMIN_CONTENT_TEXTS,
  ...ZH_ADMIN_ROLEPLAY_TEXTS,
  ...ZH_ACCOUNT_TEXTS,
  ...ZH_WALLET_TEXTS,
}
