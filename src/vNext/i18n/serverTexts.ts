import { EN_SERVER_TEXTS } from './en/server'

/** Dictionary entries that no source names: the backend or a model sends these words, and the page translates them. */
export const SERVER_TEXTS: readonly string[] = [
  ...Object.keys(EN_SERVER_TEXTS),
  // What groups and models say of themselves.
  '尊享',
  '按公开价计费，适合日常使用',
  '深入细腻，认真的问题交给它（消耗较快）',
  '一句话生成画面，按次计费',
  '长文本、代码与综合任务',
  '多模态与超长上下文',
  '通用推理与工具调用',
  // What a ledger entry or a bonus was for.
  'GPT-5.6 Turbo 对话结算',
  'Claude Sonnet 对话结算',
  '请求失败自动退款',
  '余额调整',
  '多送 3 元',
  '多送 15 元',
  '多送 60 元',
  // Answers that a story offers.
  '开局',
  '重开',
  '重来',
  '重新开始',
  '结束游戏',
  '下一天',
  '下一日',
  '下一旬',
  '下一月',
  '下一年',
  '下一回合',
  '下一章',
  '下一回',
  '下一幕',
  '继承',
  '干预',
]
