import type { Conversation, ErasurePolicy, LedgerEntryType } from '../../core/api/types'
import type { CheckinPolicy } from '../state/types'

/** A conversation that nobody has set up. */
export const PLAIN_CONVERSATION = {
  archived: false,
  contextSummary: null,
  contextFromMessageId: null,
  systemPrompt: null,
  contextLimit: null,
  temperature: null,
  topP: null,
  streamEnabled: null,
  modelGroupId: null,
} as const satisfies Partial<Conversation>

export const DEMO_MEMORY_MAX_ITEMS = 100
export const DEMO_MEMORY_MAX_CHARS = 120
/** Messages since the last extraction after which memories are due again. */
export const DEMO_MEMORY_DUE_AFTER = 8

export const DEMO_USER_PRESET_MAX = 50
export const DEMO_PRESET_NAME_MAX = 16
export const DEMO_PRESET_INTRO_MAX = 40
export const DEMO_PRESET_BODY_MAX = 2000

/** How long a new picture or video waits to be moved to the relay box. */
export const DEMO_IMAGE_STAGING_HOURS = 24
/** How long it stays there, from that moment. */
export const DEMO_IMAGE_SYNCED_HOURS = 72

export const DEMO_CHECKIN_DEFAULTS: Readonly<CheckinPolicy> = {
  enabled: true,
  dailyMicrounits: 50_000,
  day7Multiplier: 3,
  budgetMonthlyMicrounits: 0,
  perIpDailyCap: 5,
}

/** The ledger filters that select one type each; the filter "other" selects all remaining types. */
export const LEDGER_FILTER_TYPES = [
  'recharge',
  'settle',
  'bonus',
  'adjustment',
] as const satisfies LedgerEntryType[]

export const DEMO_TRANSCRIPTS = [
  '帮我把明天下午的会议改到周五上午十点',
  '总结一下刚才这段对话的要点',
  '用简单的话解释一下什么是复利',
  '给这封邮件写个礼貌一点的回复',
] as const

export const DEMO_ERASURE_POLICY: Readonly<ErasurePolicy> = {
  deleted: ['账号身份、登录会话、API 密钥', '个人会话、附件、记忆、作品与反馈内容'],
  retained: [
    '去标识化财务记录及必要操作审计',
    '注销处理进度和回执',
    '备份副本按保留周期到期清除；恢复时须重新应用注销记录',
  ],
  notice:
    '申请需验证当前密码，由管理员领取并安排处理日期。完成后账号不可恢复，请保存回执。演示模式仅模拟处理进度。',
}
