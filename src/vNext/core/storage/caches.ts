import type { ChatItem, Conversation, Model, ModelGroupList } from '../api/types'
import {
  ACCOUNT_DATA_PREFIX,
  accountDataKey,
  BOOT_CACHE_PREFIX,
  bootCacheKey,
  CHAT_SELECTION_PREFIX,
  type ChatMode,
  CONVERSATION_CACHE_PREFIX,
  chatSelectionKey,
  conversationCacheIndexKey,
  conversationCacheKey,
  PAGE_CACHE_PREFIX,
  pageCacheKey,
} from './keys'
import { copyStorage, deviceStorage, tabStorage } from './safe'

// Copies of what the client showed last, so that a screen opens at once and survives a bad connection.

export const CONVERSATION_CACHE_LIMIT = 30
/** Longest text of a cached page, in characters. */
export const PAGE_CACHE_MAX_BYTES = 204_800
export const PAGE_CACHE_EVENT = 'qc:page-cache-changed'

const CACHED_ITEMS = 50
const BOOT_ITEMS = 30
const BOOT_CONVERSATIONS = 50

/** What the chat needs to paint before the network answers. */
export interface BootCache {
  readonly savedAt: string
  readonly models: Model[]
  readonly groups: ModelGroupList | null
  readonly defaultModelId: string | null
  readonly conversations: Conversation[]
  readonly conversationId: string | null
  readonly items: ChatItem[]
}

export interface BootState {
  readonly models: readonly Model[]
  readonly groups?: ModelGroupList | null | undefined
  readonly defaultModelId?: string | null | undefined
  readonly conversations: readonly Conversation[]
  readonly conversationId: string | null
  readonly items: readonly ChatItem[]
}

export interface ConversationCache {
  readonly savedAt: string
  readonly items: ChatItem[]
}

export interface PageCacheEntry {
  readonly data: unknown
  readonly savedAt: string
}

export interface PageCacheChange {
  readonly userId: string
  readonly key: string
  readonly data: unknown
}

// A debounced writer may fire after its user's data were wiped: from the wipe until that user signs in
// again, every writer of this user's local data keeps nothing.
const closedUsers = new Set<string>()

export const closeLocalData = (userId: string): void => void closedUsers.add(userId)
export const reopenLocalData = (userId: string): void => void closedUsers.delete(userId)
export const acceptsLocalData = (userId: string): boolean => !closedUsers.has(userId)

export function readBootCache(userId: string): BootCache | null {
  const stored = readRecord<BootCache>(bootCacheKey(userId))
  const isWhole = [stored?.models, stored?.conversations, stored?.items].every(Array.isArray)
  return isWhole ? stored : null
}

export function writeBootCache(userId: string, state: BootState): void {
  const cache = {
    savedAt: new Date().toISOString(),
    models: state.models,
    groups: state.groups ?? null,
    defaultModelId: state.defaultModelId ?? null,
    conversations: state.conversations.slice(0, BOOT_CONVERSATIONS),
    conversationId: state.conversationId,
    items: prepareItemsForCache(state.items).slice(-BOOT_ITEMS),
  }
  storeWithRoom(userId, bootCacheKey(userId), JSON.stringify(cache), clearBootCache)
}

/** Removes the boot cache and the chat selections of one user, or of all. */
export function clearBootCache(userId?: string | null): void {
  if (userId) {
    deviceStorage.remove(bootCacheKey(userId))
    deviceStorage.remove(chatSelectionKey(userId, 'chat'))
    deviceStorage.remove(chatSelectionKey(userId, 'tavern'))
  } else {
    deviceStorage.removeByPrefix(BOOT_CACHE_PREFIX)
    deviceStorage.removeByPrefix(CHAT_SELECTION_PREFIX)
  }
}

/** Null when nothing is stored; a `conversationId` of null says that the user had started a new chat. */
export function readChatSelection(userId: string, mode: ChatMode): { conversationId: string | null } | null {
  const key = chatSelectionKey(userId, mode)
  // The tab still knows after an expired sign-in, whose user finds there what they were writing.
  const stored = [deviceStorage, tabStorage].map(({ getJson }) => getJson(key)).find(id => id !== undefined)
  return stored === null || typeof stored === 'string' ? { conversationId: stored } : null
}

export function writeChatSelection(userId: string, mode: ChatMode, conversationId: string | null): void {
  if (!acceptsLocalData(userId)) return
  for (const storage of [deviceStorage, tabStorage]) {
    storage.setJson(chatSelectionKey(userId, mode), conversationId)
  }
}

/** Cached conversations, the most recently written first. */
export function readConversationCacheIndex(userId: string): string[] {
  const stored = deviceStorage.getJson(conversationCacheIndexKey(userId))
  return Array.isArray(stored) ? stored.filter(id => typeof id === 'string') : []
}

export function writeConversationCacheIndex(userId: string, conversationIds: readonly string[]): void {
  if (acceptsLocalData(userId)) copyStorage.setJson(conversationCacheIndexKey(userId), conversationIds)
}

export function readConversationCache(userId: string, conversationId: string): ConversationCache | null {
  const stored = readRecord<ConversationCache>(conversationCacheKey(userId, conversationId))
  return Array.isArray(stored?.items) && stored.items.length > 0 ? stored : null
}

export function saveConversationCache(
  userId: string,
  conversationId: string,
  items: readonly ChatItem[],
): void {
  const prepared = prepareItemsForCache(items)
  if (prepared.length === 0) {
    removeConversationCache(userId, conversationId)
    return
  }

  const text = JSON.stringify({ savedAt: new Date().toISOString(), items: prepared })
  const stored = storeWithRoom(userId, conversationCacheKey(userId, conversationId), text, () =>
    purgeConversationCaches(),
  )
  if (!stored) return

  const others = readConversationCacheIndex(userId).filter(id => id !== conversationId)
  const ids = [conversationId, ...others]
  for (const id of ids.slice(CONVERSATION_CACHE_LIMIT)) deviceStorage.remove(conversationCacheKey(userId, id))
  writeConversationCacheIndex(userId, ids.slice(0, CONVERSATION_CACHE_LIMIT))
}

export function removeConversationCache(userId: string, conversationId: string): void {
  if (!deviceStorage.remove(conversationCacheKey(userId, conversationId))) return
  const ids = readConversationCacheIndex(userId)
  if (ids.includes(conversationId))
    writeConversationCacheIndex(
      userId,
      ids.filter(id => id !== conversationId),
    )
}

export function purgeConversationCaches(userId?: string | null): void {
  deviceStorage.removeByPrefix(userId ? conversationCacheKey(userId, '') : CONVERSATION_CACHE_PREFIX)
}

/** The last messages as a cache keeps them: settled, and without pictures that only this device holds. */
export function prepareItemsForCache(items: readonly ChatItem[]): ChatItem[] {
  const isWorthKeeping = ({ status, content }: ChatItem) =>
    content !== '' || (status !== 'streaming' && status !== 'failed')
  return items.filter(isWorthKeeping).slice(-CACHED_ITEMS).map(withoutDeviceParts)
}

function withoutDeviceParts({ error: _error, images, ...item }: ChatItem): ChatItem {
  const stored = images?.filter(image => !('dataUrl' in image)) ?? []
  const omitted = (images?.length ?? 0) - stored.length
  return {
    ...item,
    ...(stored.length > 0 && { images: stored }),
    ...(omitted > 0 && { imagesOmitted: omitted }),
    status: item.status === 'streaming' ? 'completed' : item.status,
  }
}

export function readPageCache(userId: string, cacheKey: string): PageCacheEntry | null {
  const stored = readRecord<PageCacheEntry>(pageCacheKey(userId, cacheKey))
  return typeof stored?.savedAt === 'string' && Object.hasOwn(stored, 'data') ? stored : null
}

/** Stores a page's data and hands them to every screen of this tab that shows the same page. */
export function writePageCache(userId: string, cacheKey: string, data: unknown): void {
  if (!acceptsLocalData(userId)) return
  let text: string
  try {
    text = JSON.stringify({ data, savedAt: new Date().toISOString() })
  } catch {
    // Data that JSON cannot hold stay with the screen that loaded them.
    return
  }
  const detail: PageCacheChange = { userId, key: cacheKey, data }
  window.dispatchEvent(new CustomEvent(PAGE_CACHE_EVENT, { detail }))
  if (text.length > PAGE_CACHE_MAX_BYTES) return
  storeWithRoom(userId, pageCacheKey(userId, cacheKey), text, () => purgePageCaches(userId))
}

export function purgePageCaches(userId?: string | null): void {
  deviceStorage.removeByPrefix(userId ? pageCacheKey(userId, '') : PAGE_CACHE_PREFIX)
}

export function purgeAccountData(userId?: string | null): void {
  deviceStorage.removeByPrefix(userId ? accountDataKey(userId, '') : ACCOUNT_DATA_PREFIX)
}

/** Writes; when the storage is full, makes room and tries once more. */
function storeWithRoom(userId: string, key: string, text: string, makeRoom: () => void): boolean {
  if (!acceptsLocalData(userId)) return false
  if (copyStorage.set(key, text)) return true
  makeRoom()
  return copyStorage.set(key, text)
}

function readRecord<T extends object>(key: string): T | null {
  const stored = deviceStorage.getJson(key)
  return typeof stored === 'object' && stored !== null ? (stored as T) : null
}
