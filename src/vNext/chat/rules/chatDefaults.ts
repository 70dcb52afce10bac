import type { ChatSettings, ReasoningEffort, WebSearchMode } from '../state/chatState'

/** What holds for this visit to the conversation; null stands for the default. */
export interface ChatTuning {
  readonly contextLimit: number | null
  readonly temperature: number | null
  readonly topP: number | null
  readonly streamEnabled: boolean | null
  readonly reasoningEffort: ReasoningEffort | null
}

export const DEFAULT_CHAT_SETTINGS: ChatSettings = {
  systemPrompt: '',
  contextLimit: 0,
  temperature: 1,
  topP: 1,
  streamEnabled: true,
  reasoningEffort: 'default',
}

/** The whole history always travels, unless the user limits it. */
export const DEFAULT_CHAT_TUNING: ChatTuning = {
  contextLimit: 0,
  temperature: null,
  topP: null,
  streamEnabled: null,
  reasoningEffort: null,
}

export function effectiveSettings(tuning: ChatTuning, systemPrompt: string | null | undefined): ChatSettings {
  return {
    systemPrompt: systemPrompt ?? DEFAULT_CHAT_SETTINGS.systemPrompt,
    contextLimit: tuning.contextLimit ?? DEFAULT_CHAT_SETTINGS.contextLimit,
    temperature: tuning.temperature ?? DEFAULT_CHAT_SETTINGS.temperature,
    topP: tuning.topP ?? DEFAULT_CHAT_SETTINGS.topP,
    streamEnabled: tuning.streamEnabled ?? DEFAULT_CHAT_SETTINGS.streamEnabled,
    reasoningEffort: tuning.reasoningEffort ?? DEFAULT_CHAT_SETTINGS.reasoningEffort,
  }
}

/** The labels are text keys. */
export const REASONING_EFFORT_OPTIONS = [
  { value: 'default', label: '默认', dots: 0 },
  { value: 'off', label: 'cv.effortOff', dots: 0 },
  { value: 'low', label: '低', dots: 1 },
  { value: 'medium', label: '中', dots: 2 },
  { value: 'high', label: '高', dots: 3 },
] as const satisfies readonly { value: ReasoningEffort; label: string; dots: number }[]

interface WebSearchOption {
  readonly value: WebSearchMode
  readonly label: string
  readonly hint: string
  /** What the pill says beside its globe. */
  readonly short: string
  readonly name: string
  readonly title: string
}

export const WEB_SEARCH_MODES = [
  {
    value: 'auto',
    label: '智能（需要时自动搜）',
    hint: '模型判断需要最新信息时才联网',
    short: '智能',
    name: '联网搜索：智能（需要时自动搜）',
    title: '智能联网：需要时自动搜索',
  },
  {
    value: 'on',
    label: '每次都搜',
    hint: '每条消息都先联网搜索再回答',
    short: '联网',
    name: '联网搜索：每次都搜',
    title: '强制联网：每次都搜索',
  },
  {
    value: 'off',
    label: '不联网',
    hint: '只用模型自己的知识回答',
    short: '',
    name: '联网搜索：关闭',
    title: '联网已关闭',
  },
] as const satisfies readonly WebSearchOption[]

/** Longer documents are rewritten piece by piece: one answer cannot hold them. */
export const DOC_REWRITE_THRESHOLD_CHARS = 10_000

/** For an empty chat while the server suggests nothing. */
export const STARTER_PROMPTS = [
  '帮我规划一次周末短途旅行',
  '把这段话改写得更简洁专业',
  '解释一下什么是上下文窗口',
] as const
