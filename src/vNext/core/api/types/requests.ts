import type { ErasurePolicy, ErasureRequest } from './account'
import type { RechargeChannelId, RechargeOrderStatus } from './billing'
import type { ConversationFilterKind, RoleplayReplyLength } from './chat'
import type { AppPlatform } from './inbox'
import type { PageQuery } from './paging'
import type { PresetKind } from './presets'
import type { LoreMode } from './roleplay'
import type { DocJobMode, VideoRatio } from './studio'

/** For operations that can be given up while they run. */
export interface AbortOptions {
  signal?: AbortSignal | undefined
}

export interface ChatStreamOptions extends AbortOptions {
  idempotencyKey: string
}

export interface RegisterInput {
  inviteCode: string
  /** An e-mail address or a user name. */
  email: string
  password: string
  displayName?: string | undefined
  deviceFingerprint?: string | undefined
  /** Only where e-mail verification is on. */
  emailCode?: string | undefined
}

export interface LoginInput {
  /** An e-mail address or a user name. */
  email: string
  password: string
  deviceName?: string | undefined
}

export interface ChangePasswordInput {
  currentPassword: string
  newPassword: string
}

export interface SendCodeInput {
  email: string
  purpose: 'register' | 'reset' | 'rebind'
}

export interface ResetPasswordInput {
  email: string
  code: string
  newPassword: string
}

export interface ChangeEmailInput {
  newEmail: string
  code: string
  currentPassword: string
}

export interface ErasureState {
  /** The user's latest request. */
  request: ErasureRequest | null
  policy: ErasurePolicy
}

export interface ErasureReceipt {
  request: ErasureRequest
  policy: ErasurePolicy
}

export interface ErasureReceiptRef {
  requestId: string
  receiptToken: string
}

export interface ErasureInput {
  currentPassword: string
  acknowledgeRetention: true
}

/** "other" is every entry type without a filter of its own. */
export type TransactionFilterType = 'recharge' | 'settle' | 'bonus' | 'adjustment' | 'other'

export interface TransactionQuery extends PageQuery {
  from?: string | undefined
  to?: string | undefined
  type?: TransactionFilterType | '' | undefined
}

export interface RechargeOrderInput {
  packageId: string
  channel: RechargeChannelId
}

export interface RechargeOrderQuery extends PageQuery {
  status?: RechargeOrderStatus | '' | undefined
}

export interface ApiKeyInput {
  name: string
  totalLimitMicrounits?: number | null | undefined
  dailyLimitMicrounits?: number | null | undefined
  allowedModels?: string[] | undefined
  rpmLimit?: number | undefined
  modelGroupId?: string | null | undefined
  allowedIps?: string[] | undefined
  expiresAt?: string | null | undefined
}

export interface ApiKeyBatchInput extends ApiKeyInput {
  count: number
}

export interface ConversationQuery extends PageQuery {
  kind?: ConversationFilterKind | undefined
  excludeDivination?: boolean | undefined
}

export interface ConversationInput {
  model: string
  title?: string | undefined
  presetId?: string | undefined
}

export interface ConversationPatch {
  title?: string
  archived?: boolean
  pinned?: boolean
  model?: string
  systemPrompt?: string | null
  roleplayMemory?: string | null
  replyLength?: RoleplayReplyLength | null
  contextLimit?: number | null
  temperature?: number | null
  topP?: number | null
  streamEnabled?: boolean | null
  modelGroupId?: string | null
  memoryOff?: boolean
}

export interface PresetInput {
  kind: PresetKind
  name: string
  intro?: string | null
  body: string
  defaultModel?: string | null
}

export interface PresetPatch extends Partial<Omit<PresetInput, 'kind'>> {
  /** The `updatedAt` that the editor started from; a stale one is refused. */
  expectedUpdatedAt?: string
}

export interface MemoryInput {
  content: string
  sourceConversationId?: string | undefined
  sourceMessageId?: string | undefined
}

/** What a reference picture is for: to be edited, to show the user, or to show the goal. */
export type ImagePurpose = 'base' | 'self' | 'target'

export interface ReferenceImage {
  purpose: ImagePurpose
  dataUrl: string
}

export interface ImageGenerationInput {
  model: string
  prompt: string
  n?: number
  size?: string
  /** When editing: the measures of the edited picture. */
  editAspectRatio?: { width: number; height: number }
  images?: ReferenceImage[]
}

export interface VideoGenerationInput {
  model: string
  prompt: string
  seconds: number
  generateAudio?: boolean
  ratio?: VideoRatio | null
  referenceImageId?: string | null
  seriesId?: string
  /** The place within the series. */
  shotIndex?: number | null
}

export interface StoryboardInput {
  story: string
  shots: number
  model: string
}

export interface ComposeInput {
  shotTaskIds: string[]
  /** A voice reads a line over each shot; the lines are keyed by shot task id. */
  dub?: { model: string; lines: Record<string, string> }
}

export interface DocUploadInput {
  name: string
  /** Left out where the browser does not know it. */
  mime?: string
  dataBase64: string
  extractedText?: string
}

export interface DocJobInput {
  fileId: string
  mode: DocJobMode
  instruction: string
  model: string
  /** The price group. */
  group?: string
}

export interface UsageQuery extends PageQuery {
  apiKeyId?: string | undefined
  model?: string | undefined
}

export interface FeedbackInput {
  content: string
  appVersion?: string | undefined
  platform?: AppPlatform | undefined
  /** The diagnostics report as JSON text. */
  diag?: string | undefined
  /** A data URL. */
  screenshot?: string | undefined
}

export interface CharacterInput {
  name: string
  intro?: string | null
  description?: string | null
  scenario?: string | null
  firstMes?: string | null
  mesExample?: string | null
  tags?: string[]
  voiceId?: string | null
}

export interface ScriptInput {
  name: string
  intro?: string | null
  scriptText: string
  firstMes?: string | null
}

export interface RoleCardPatch extends Partial<CharacterInput> {
  scriptText?: string | null
}

export interface LoreInput {
  name: string
  content: string
  mode?: LoreMode
  keywords?: string[]
  enabled?: boolean
  sortOrder?: number
}
