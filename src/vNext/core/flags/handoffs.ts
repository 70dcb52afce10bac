import type { Conversation, OutgoingImage } from '../api/types'
import { isRecord } from '../isRecord'
import { tabStorage } from '../storage/safe'

// What the screen that leaves hands to the screen that opens. Each is taken once, by the user it was made for.

export const HANDOFF_MAX_AGE_MS = 300_000

export const PROMPT_HANDOFF_KEY = 'qc.vnext.promptHandoff'
export const FEEDBACK_PREFILL_KEY = 'qc.feedback.prefill'
export const SCENE_PICK_KEY_PREFIX = 'qc.scenePick.'
export const SIGNUP_BONUS_KEY = 'qc.signup-bonus-micros'
export const CHAT_MODULE_ORIGIN_KEY = 'qc.vnext.chatModuleOrigin'
export const RETURN_TO_DRAWER_KEY = 'qc.vnext.returnToDrawer'

export type PromptTarget = 'images' | 'videos'
export type ChatModuleOrigin = 'drawer' | 'chat'

/** What the chat opens with. */
export interface ChatHandoff {
  /** The whole record, for the chat's own list may not reach back as far; null for a new chat. */
  readonly conversation: Conversation | null
  /** For its composer. */
  readonly images?: readonly OutgoingImage[]
}

export interface ScenePick {
  readonly presetId: string
  readonly kind: 'scene' | 'command'
}

interface Owned {
  readonly userId: string
  readonly at: number
}

const isCurrent = (handoff: Owned, userId: string): boolean =>
  handoff.userId === userId && Date.now() - handoff.at <= HANDOFF_MAX_AGE_MS

/** In memory: a reload of the page loses it. */
let chatHandoff: (ChatHandoff & Owned) | null = null

export function setChatHandoff(userId: string, handoff: ChatHandoff): void {
  chatHandoff = { ...handoff, userId, at: Date.now() }
}

/** Leaves it there: the chat is drawn before it starts. */
export const peekChatHandoff = (userId: string): ChatHandoff | null =>
  chatHandoff && isCurrent(chatHandoff, userId) ? chatHandoff : null

export function takeChatHandoff(userId: string): ChatHandoff | null {
  const taken = peekChatHandoff(userId)
  clearChatHandoff()
  return taken
}

export function clearChatHandoff(): void {
  chatHandoff = null
}

export function setPromptHandoff(userId: string, target: PromptTarget, prompt: string): void {
  tabStorage.setJson(PROMPT_HANDOFF_KEY, { userId, target, prompt, at: Date.now() })
}

/** The prompt meant for this studio; one meant for the other studio is lost. */
export function takePromptHandoff(userId: string, target: PromptTarget): string | null {
  const stored = takeRecord(PROMPT_HANDOFF_KEY)
  return isOwned(stored, userId) && stored.target === target ? filledText(stored.prompt) : null
}

export function clearPromptHandoff(): void {
  tabStorage.remove(PROMPT_HANDOFF_KEY)
}

export function setFeedbackPrefill(userId: string, content: string): void {
  tabStorage.setJson(FEEDBACK_PREFILL_KEY, { userId, content, at: Date.now() })
}

export function takeFeedbackPrefill(userId: string | null | undefined): string | null {
  const stored = takeRecord(FEEDBACK_PREFILL_KEY)
  return userId && isOwned(stored, userId) ? filledText(stored.content) : null
}

export function clearFeedbackPrefill(): void {
  tabStorage.remove(FEEDBACK_PREFILL_KEY)
}

export function setScenePick(userId: string, { presetId, kind }: ScenePick): void {
  tabStorage.setJson(SCENE_PICK_KEY_PREFIX + userId, { presetId, kind })
}

export function takeScenePick(userId: string): ScenePick | null {
  const stored = takeRecord(SCENE_PICK_KEY_PREFIX + userId)
  if (typeof stored?.presetId !== 'string') return null
  if (stored.kind !== 'scene' && stored.kind !== 'command') return null
  return { presetId: stored.presetId, kind: stored.kind }
}

export function storeSignupBonus(microunits: number | undefined): void {
  if (isBonus(microunits)) tabStorage.set(SIGNUP_BONUS_KEY, String(microunits))
}

export function takeSignupBonus(): number | null {
  const stored = takeText(SIGNUP_BONUS_KEY)
  const microunits = stored === null ? undefined : Number(stored)
  return isBonus(microunits) ? microunits : null
}

/** Where a module was opened from; coming back reopens the drawer only if it was opened there. */
export function setChatModuleOrigin(origin: ChatModuleOrigin): void {
  tabStorage.set(CHAT_MODULE_ORIGIN_KEY, origin)
  tabStorage.remove(RETURN_TO_DRAWER_KEY)
}

export function markReturnToDrawer(): void {
  if (tabStorage.get(CHAT_MODULE_ORIGIN_KEY) === 'drawer') tabStorage.set(RETURN_TO_DRAWER_KEY, '1')
}

export function takeReturnToDrawer(): boolean {
  const marked = takeText(RETURN_TO_DRAWER_KEY) === '1'
  return takeText(CHAT_MODULE_ORIGIN_KEY) === 'drawer' && marked
}

function takeText(key: string): string | null {
  const stored = tabStorage.get(key)
  if (stored !== null) tabStorage.remove(key)
  return stored
}

function takeRecord(key: string): Readonly<Record<string, unknown>> | null {
  const stored = tabStorage.getJson(key)
  tabStorage.remove(key)
  return isRecord(stored) ? stored : null
}

function isOwned(stored: Record<string, unknown> | null, userId: string): stored is Record<string, unknown> {
  return (
    typeof stored?.at === 'number' &&
    typeof stored.userId === 'string' &&
    isCurrent({ userId: stored.userId, at: stored.at }, userId)
  )
}

const filledText = (value: unknown): string | null =>
  typeof value === 'string' && value !== '' ? value : null

const isBonus = (value: number | undefined): value is number =>
  value !== undefined && Number.isFinite(value) && value > 0
