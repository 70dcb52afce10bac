// Names under which the device keeps what belongs to one account. A wipe removes whole families, so every
// prefix ends before the user id and every search for one user's keys ends with the dot behind it.

export const BOOT_CACHE_PREFIX = 'qc.vnext.bootcache.v1.'
export const CHAT_SELECTION_PREFIX = 'qc.vnext.chat-selection.v1.'
export const CONVERSATION_CACHE_PREFIX = 'qc.vnext.convcache.v1.'
export const PAGE_CACHE_PREFIX = 'qc.vnext.pagecache.v1.'
/** Removed when the user signs out. */
export const ACCOUNT_DATA_PREFIX = 'qc.vnext.accountdata.v2.'
/** Stays when the user signs out. */
export const ACCOUNT_PREFS_PREFIX = 'qc.vnext.accountprefs.v2.'
export const REPLY_SEEN_KEY_PREFIX = 'qc.inbox.replySeen.'
export const GENERATION_TASKS_PREFIX = 'qc.vnext.gentasks.v1.'
/** Before all that a phone keeps in place of the tab's own storage. */
export const UNFINISHED_PREFIX = 'qc.vnext.unfinished.v1.'
/** One for the device, shared by every account that signs in on it. */
export const NOTICES_AFTER_KEY = 'qc.inbox.noticesAfter'

export type ChatMode = 'chat' | 'tavern'

export const bootCacheKey = (userId: string) => BOOT_CACHE_PREFIX + userId
export const chatSelectionKey = (userId: string, mode: ChatMode) =>
  `${CHAT_SELECTION_PREFIX}${userId}.${mode}`
export const conversationCacheKey = (userId: string, conversationId: string) =>
  `${CONVERSATION_CACHE_PREFIX}${userId}.${conversationId}`
export const conversationCacheIndexKey = (userId: string) => conversationCacheKey(userId, '__index')
export const pageCacheKey = (userId: string, cacheKey: string) => `${PAGE_CACHE_PREFIX}${userId}.${cacheKey}`
export const replySeenKey = (userId: string) => REPLY_SEEN_KEY_PREFIX + userId
/** In the tab's own storage: what its pages show again after "back" and a reload. */
export const keptViewsKey = (userId: string) => `qc.vnext.kept.v1.${encodeURIComponent(userId)}`
/** Of editors whose page went away under them; the user's id stands between dots. */
export const unfinishedDraftPrefix = (userId: string) => `qc.vnext.draft.${encodeURIComponent(userId)}.`
export const generationTasksKey = (userId: string) => GENERATION_TASKS_PREFIX + encodeURIComponent(userId)

export const accountDataKey = (userId: string, name: string) =>
  `${ACCOUNT_DATA_PREFIX}${encodeURIComponent(userId)}.${name}`
export const accountPrefKey = (userId: string, name: string) =>
  `${ACCOUNT_PREFS_PREFIX}${encodeURIComponent(userId)}.${name}`

export const docJobKey = (userId: string) => accountDataKey(userId, 'docjob')
export const chatBackgroundKey = (userId: string, conversationId: string) =>
  accountDataKey(userId, `chatBg.${encodeURIComponent(conversationId)}`)
export const dismissedVideoTasksKey = (userId: string) => accountDataKey(userId, 'videos.dismissedTasks')
export const roleplayEnabledKey = (userId: string) => accountDataKey(userId, 'roleplay.enabled')
export const pendingCancelsKey = (userId: string) => accountDataKey(userId, 'chat.pendingCancels')

export const modelGroupPrefKey = (userId: string) => accountPrefKey(userId, 'modelGroup')
export const autoCompactPrefKey = (userId: string) => accountPrefKey(userId, 'autoCompact')
export const favoriteModelsPrefKey = (userId: string) => accountPrefKey(userId, 'model.favs')
export const recentModelsPrefKey = (userId: string) => accountPrefKey(userId, 'model.recents')
