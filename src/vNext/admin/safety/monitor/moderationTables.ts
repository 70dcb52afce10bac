import { MODERATION_KINDS, type ModerationKind, type ModerationQuery } from '../../../core/api/types'
import type { SelectOption } from '../../../shell/kit/ui'

export const MODERATION_KIND_LABELS = {
  chat: '聊天',
  imggen: '文生图',
  image_edit: '改图',
  video: '视频',
  roleplay: '角色扮演',
  docedit: '文档精修',
} as const satisfies Record<ModerationKind, string>

/** What a user's history is made of. */
export const HISTORY_TABS = ['chat', 'imggen', 'video'] as const
export type HistoryTab = (typeof HISTORY_TABS)[number]

/** Whatever is written within a conversation is read there. */
export const historyTabOf = (kind: ModerationKind): HistoryTab =>
  kind === 'imggen' || kind === 'video' ? kind : 'chat'

type KindFilter = NonNullable<ModerationQuery['kind']>
type ActionFilter = NonNullable<ModerationQuery['action']>

/** The labels are text keys. */
export const KIND_FILTER_OPTIONS: readonly SelectOption<KindFilter>[] = [
  { value: '', label: '全部类型' },
  ...MODERATION_KINDS.map(kind => ({ value: kind, label: MODERATION_KIND_LABELS[kind] })),
]

export const ACTION_FILTER_OPTIONS: readonly SelectOption<ActionFilter>[] = [
  { value: '', label: '全部处置' },
  { value: 'attention', label: '只看有问题的' },
  { value: 'flag', label: '仅标记' },
  { value: 'block', label: '仅拦截' },
]

/** What the list shows. */
export interface FeedFilter {
  readonly kind: KindFilter
  readonly action: ActionFilter
  readonly query: string
  /** Empty for all users. */
  readonly userId: string
  readonly userLabel: string
}

export const ALL_EVENTS: FeedFilter = { kind: '', action: '', query: '', userId: '', userLabel: '' }

export const feedQuery = ({ kind, action, query, userId }: FeedFilter): ModerationQuery => ({
  kind: kind || undefined,
  action: action || undefined,
  query: query || undefined,
  userId: userId || undefined,
})
