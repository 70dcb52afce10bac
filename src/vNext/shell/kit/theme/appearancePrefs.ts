import { recordOf } from '../../../core/isRecord'
import { deviceStorage } from '../../../core/storage/safe'

// The labels and hints of these tables are text keys.

export const FONT_SCALE_OPTIONS = [
  { value: 'small', label: '小' },
  { value: 'standard', label: '标准' },
  { value: 'large', label: '大' },
  { value: 'xlarge', label: '特大' },
] as const

export const CHAT_MODE_OPTIONS = [
  { value: 'bubble', label: '简约气泡', hint: '轻气泡，界面最干净' },
  { value: 'wechat', label: '经典对话', hint: '双侧头像，像聊天软件' },
  { value: 'plain', label: '文档阅读', hint: '通栏无气泡，适合长回答' },
] as const

/** What each message shows beside its text. */
export const MESSAGE_META_OPTIONS = [
  { key: 'showAvatar', label: '显示头像' },
  { key: 'showModelName', label: '显示模型名称' },
  { key: 'showWordCount', label: '显示消息的字数统计' },
  { key: 'showTokens', label: '显示消息的 token 消耗' },
  { key: 'showCost', label: '显示消息的费用' },
  { key: 'showTimestamp', label: '显示消息的时间戳' },
  { key: 'showFirstTokenLatency', label: '显示首字耗时' },
] as const

export const USER_AVATAR_PRESETS = ['initial', 'gold', 'night', 'paper'] as const
export const AI_AVATAR_PRESETS = ['jiyan', 'night'] as const

export type FontScale = (typeof FONT_SCALE_OPTIONS)[number]['value']
export type ChatMode = (typeof CHAT_MODE_OPTIONS)[number]['value']
export type MessageMetaKey = (typeof MESSAGE_META_OPTIONS)[number]['key']
export type MessageMetaToggles = Readonly<Record<MessageMetaKey, boolean>>

const AVATAR_KINDS = ['preset', 'emoji', 'image'] as const

export interface AvatarChoice {
  readonly kind: (typeof AVATAR_KINDS)[number]
  /** A preset's id, an emoji, or a picture as a data address. */
  readonly value: string
}

/** Shared by everyone who uses this device. */
export interface DeviceAppearance {
  readonly fontScale: FontScale
  readonly chatMode: ChatMode
  readonly meta: MessageMetaToggles
}

/** Kept for each account on this device. */
export interface AccountAppearance {
  readonly userAvatar: AvatarChoice
  readonly aiAvatar: AvatarChoice
}

export interface AppearancePrefs extends DeviceAppearance, AccountAppearance {}

export const DEFAULT_MESSAGE_META: MessageMetaToggles = {
  showAvatar: true,
  showModelName: true,
  showWordCount: true,
  showTokens: false,
  showCost: false,
  showTimestamp: true,
  showFirstTokenLatency: true,
}

export const DEFAULT_APPEARANCE: AppearancePrefs = {
  fontScale: 'standard',
  chatMode: 'bubble',
  meta: DEFAULT_MESSAGE_META,
  userAvatar: { kind: 'preset', value: 'initial' },
  aiAvatar: { kind: 'preset', value: 'jiyan' },
}

/** The record of an old build, read once and removed. */
export const APPEARANCE_V1_KEY = 'qc.vnext.appearance.v1'
export const DEVICE_APPEARANCE_KEY = 'qc.vnext.appearance.v2.device'
export const accountAppearanceKey = (userId: string) =>
  `qc.vnext.appearance.v2.account.${encodeURIComponent(userId)}`

export const isFontScale = (value: unknown): value is FontScale =>
  FONT_SCALE_OPTIONS.some(option => option.value === value)

export const isChatMode = (value: unknown): value is ChatMode =>
  CHAT_MODE_OPTIONS.some(option => option.value === value)

export function normalizeMetaToggles(stored: unknown): MessageMetaToggles {
  const record = recordOf(stored)
  const toggles = { ...DEFAULT_MESSAGE_META }
  for (const { key } of MESSAGE_META_OPTIONS) {
    const value = record[key]
    if (typeof value === 'boolean') toggles[key] = value
  }
  return toggles
}

export function normalizeAvatarSetting(stored: unknown, fallback: AvatarChoice): AvatarChoice {
  const record = recordOf(stored)
  const kind = AVATAR_KINDS.find(known => known === record.kind)
  return kind && typeof record.value === 'string' && record.value ? { kind, value: record.value } : fallback
}

export function takeLegacyAppearance(): DeviceAppearance | null {
  const stored = deviceStorage.getJson(APPEARANCE_V1_KEY)
  deviceStorage.remove(APPEARANCE_V1_KEY)
  return stored === undefined ? null : toDeviceAppearance(stored)
}

export function readAppearance(userId: string | null): AppearancePrefs {
  const legacy = takeLegacyAppearance()
  const stored = deviceStorage.getJson(DEVICE_APPEARANCE_KEY)
  if (stored === undefined && legacy) writeDeviceAppearance(legacy)
  const device = stored === undefined ? legacy : toDeviceAppearance(stored)

  const account = recordOf(userId ? deviceStorage.getJson(accountAppearanceKey(userId)) : undefined)
  return {
    ...DEFAULT_APPEARANCE,
    ...device,
    userAvatar: normalizeAvatarSetting(account.userAvatar, DEFAULT_APPEARANCE.userAvatar),
    aiAvatar: normalizeAvatarSetting(account.aiAvatar, DEFAULT_APPEARANCE.aiAvatar),
  }
}

export function writeDeviceAppearance({ fontScale, chatMode, meta }: DeviceAppearance): void {
  deviceStorage.setJson(DEVICE_APPEARANCE_KEY, { fontScale, chatMode, meta })
}

export function writeAccountAppearance(userId: string, { userAvatar, aiAvatar }: AccountAppearance): void {
  deviceStorage.setJson(accountAppearanceKey(userId), { userAvatar, aiAvatar })
}

function toDeviceAppearance(stored: unknown): DeviceAppearance {
  const { fontScale, chatMode, meta } = recordOf(stored)
  return {
    fontScale: isFontScale(fontScale) ? fontScale : DEFAULT_APPEARANCE.fontScale,
    chatMode: isChatMode(chatMode) ? chatMode : DEFAULT_APPEARANCE.chatMode,
    meta: normalizeMetaToggles(meta),
  }
}
