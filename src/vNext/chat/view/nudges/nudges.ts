import { deviceStorage, tabStorage } from '../../../core/storage/safe'
import { contextWarningLevel } from '../../rules/tokenEstimate'

const DAY_MS = 86_400_000
const STALE_AFTER_MS = 2 * DAY_MS
const STALE_MIN_TOKENS = 15_000
export const LONG_PASTE_CHARS = 6000
/** Sends in a row with the same costly choice. */
const STREAK = 5

/** A long conversation that is taken up again after days. */
export function isStaleConversation(lastActivityMs: number, now: number, tokens: number): boolean {
  return lastActivityMs > 0 && now - lastActivityMs >= STALE_AFTER_MS && tokens >= STALE_MIN_TOKENS
}

export type NudgeAction = 'new-chat' | 'compact' | 'default-effort' | 'auto-search'

interface NudgeText {
  readonly text: string
  readonly action?: NudgeAction
}

/** The texts are text keys. */
export const NUDGES = {
  'new-chat-long': {
    text: '这条对话有点长了：AI 每次回复都要从头重读全部历史，越聊越慢。换新话题建议开个新对话；想继续这个话题，点上面的 token 数字可以压缩上下文',
    action: 'new-chat',
  },
  'new-chat-heavy': {
    text: '这条对话已经很重了（超过 8 万 token）：每轮更慢，还容易超时。建议压缩上下文给它减负，或者把新话题挪去新对话',
    action: 'compact',
  },
  'new-chat-limit': {
    text: '这条对话快占满当前模型的容量了，再聊可能发不出去：先压缩上下文，或开个新对话',
    action: 'compact',
  },
  stale: {
    text: '这条对话从几天前一直聊到现在：AI 每次回复都要重读全部历史。接着聊旧话题没问题；聊新话题建议开个新对话，更快也更准',
    action: 'new-chat',
  },
  effort: {
    text: '「思考程度」已经连着好几条开在高档：日常问答调回「默认」，回复更快',
    action: 'default-effort',
  },
  search: {
    text: '每条消息都在强制联网搜索，回复会慢不少。平时用「智能」就够，需要时它会自己搜',
    action: 'auto-search',
  },
  'long-paste': {
    text: '贴进来的内容很长：发出后这条对话会立刻变重，之后每一轮回复都要重读它。长材料建议点「+」当文档发',
  },
} as const satisfies Record<string, NudgeText>

export type NudgeKind = keyof typeof NUDGES

export const NUDGE_ACTION_LABELS = {
  'new-chat': '新对话',
  compact: '压缩上下文',
  'default-effort': '调回默认',
  'auto-search': '改为智能',
} as const satisfies Record<NudgeAction, string>

export interface Nudge {
  readonly kind: NudgeKind
  /** What it is said of: shown once for each. */
  readonly scope: string
}

const ONCE = 's'

export interface NudgeMoment {
  readonly conversationId: string | null
  readonly tokens: number
  readonly window: number
  readonly lastActivityMs: number
  readonly now: number
  readonly isLongDraft: boolean
  /** What is chosen for the next message: a thinking effort of the user's own, a forced web search. */
  readonly hasOwnEffort: boolean
  readonly forcesSearch: boolean
}

const hasLevel =
  (wanted: string) =>
  ({ conversationId, tokens, window }: NudgeMoment): boolean =>
    conversationId !== null && contextWarningLevel(tokens, window) === wanted

/** Whether what a nudge says is true. */
const IS_TRUE = {
  'new-chat-long': hasLevel('long'),
  'new-chat-heavy': hasLevel('heavy'),
  'new-chat-limit': hasLevel('limit'),
  stale: ({ conversationId, lastActivityMs, now, tokens }) =>
    conversationId !== null && isStaleConversation(lastActivityMs, now, tokens),
  effort: moment => moment.hasOwnEffort,
  search: moment => moment.forcesSearch,
  'long-paste': moment => moment.isLongDraft,
} as const satisfies Record<NudgeKind, (moment: NudgeMoment) => boolean>

export const isNudgeTrue = ({ kind }: Nudge, moment: NudgeMoment): boolean => IS_TRUE[kind](moment)

const dayOf = (now: number): string => new Date(now).toISOString().slice(0, 10)

/** What the conversation and the draft give reason to say; the last reason wins. */
export function dueNudge(moment: NudgeMoment, isNew: (nudge: Nudge) => boolean): Nudge | null {
  const { conversationId, now } = moment
  const scope = conversationId ?? ''
  const reasons: readonly Nudge[] = [
    { kind: 'new-chat-long', scope },
    { kind: 'new-chat-heavy', scope },
    { kind: 'new-chat-limit', scope },
    { kind: 'stale', scope: `${scope}.${dayOf(now)}` },
    { kind: 'long-paste', scope: ONCE },
  ]
  return reasons.findLast(nudge => isNudgeTrue(nudge, moment) && isNew(nudge)) ?? null
}

/** What a send gives reason to say. */
export function nudgeAfterSend(
  effortStreak: number,
  searchStreak: number,
  isNew: (nudge: Nudge) => boolean,
): Nudge | null {
  const due: Nudge[] = []
  if (effortStreak >= STREAK) due.push({ kind: 'effort', scope: ONCE })
  if (searchStreak >= STREAK) due.push({ kind: 'search', scope: ONCE })
  return due.find(isNew) ?? null
}

const storageOf = (kind: NudgeKind) =>
  kind === 'stale' || kind.startsWith('new-chat') ? deviceStorage : tabStorage

const markKey = (userId: string, kind: NudgeKind, scope: string) => `qc.nudge.${kind}.${userId}.${scope}`

/** Without readable storage it would come back for ever: it counts as shown then. */
export function wasNudgeShown(userId: string, kind: NudgeKind, scope: string = ONCE): boolean {
  const storage = storageOf(kind).storageOrNull()
  if (!storage) return true
  try {
    return storage.getItem(markKey(userId, kind, scope)) !== null
  } catch {
    return true
  }
}

export function markNudgeShown(userId: string, kind: NudgeKind, scope: string = ONCE): void {
  storageOf(kind).set(markKey(userId, kind, scope), '1')
}
