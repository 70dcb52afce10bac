// A composer belongs to one conversation. The composer of a new chat has no conversation yet: it is known
// by a slot, and the conversation made by its first message keeps that slot.

export const NEW_SLOT_PREFIX = '__new__#'

let lastSlot = 0

export function newComposerSlot(): string {
  lastSlot += 1
  return NEW_SLOT_PREFIX + lastSlot
}

export const isNewComposerSlot = (key: string): boolean => key.startsWith(NEW_SLOT_PREFIX)

/** Each map is the inverse of the other. */
export interface SlotMap {
  readonly slotByConversation: Map<string, string>
  readonly conversationBySlot: Map<string, string>
}

export const createSlotMap = (): SlotMap => ({
  slotByConversation: new Map(),
  conversationBySlot: new Map(),
})

export function bindSlot(map: SlotMap, conversationId: string, slotId: string): boolean {
  if (map.slotByConversation.has(conversationId) || map.conversationBySlot.has(slotId)) return false
  map.slotByConversation.set(conversationId, slotId)
  map.conversationBySlot.set(slotId, conversationId)
  return true
}

export function unbindSlot(map: SlotMap, conversationId: string): boolean {
  const slotId = map.slotByConversation.get(conversationId)
  if (slotId === undefined) return false
  map.slotByConversation.delete(conversationId)
  map.conversationBySlot.delete(slotId)
  return true
}

export const isSlotBound = (map: SlotMap, slotId: string): boolean => map.conversationBySlot.has(slotId)

export const slotOfConversation = (map: SlotMap, conversationId: string): string | null =>
  map.slotByConversation.get(conversationId) ?? null

export function composerKey(map: SlotMap, conversationId: string | null, newSlot: string): string {
  return conversationId === null ? newSlot : (slotOfConversation(map, conversationId) ?? conversationId)
}

export function conversationOfKey(map: SlotMap, key: string): string | null {
  return isNewComposerSlot(key) ? (map.conversationBySlot.get(key) ?? null) : key
}

/** Where a piece of work that may outlast the open conversation began. */
export interface ComposerOrigin {
  readonly key: string
  readonly userId: string | null
  /** Moves on with every change of user and when the view goes away. */
  readonly generation: number
}

/** Where a late result belongs: to the composer in sight, to a stored one, or nowhere any more. */
export type ResultPlace = 'current' | 'stash' | 'discard'

export function classifyOrigin(started: ComposerOrigin, current: ComposerOrigin): ResultPlace {
  if (started.userId !== current.userId || started.generation !== current.generation) return 'discard'
  return started.key === current.key ? 'current' : 'stash'
}

export type BackgroundDecision =
  | { readonly action: 'drop'; readonly conversationId: null }
  /** Without a conversation, the picture is held until there is one. */
  | { readonly action: 'apply'; readonly conversationId: string | null }
  | { readonly action: 'store'; readonly conversationId: string }

/** What becomes of a background picture that was picked in `started`. */
export function backgroundDecision(
  started: ComposerOrigin,
  current: ComposerOrigin,
  map: SlotMap,
): BackgroundDecision {
  const place = classifyOrigin(started, current)
  const conversationId = conversationOfKey(map, started.key)
  if (place === 'current') return { action: 'apply', conversationId }
  if (place === 'discard' || conversationId === null) return { action: 'drop', conversationId: null }
  return { action: 'store', conversationId }
}
