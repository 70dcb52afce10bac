import { clearDiagnosticsLog } from '../diagnostics/log'
import { clearFeedbackPrefill, clearPromptHandoff } from '../flags/handoffs'
import {
  clearBootCache,
  closeLocalData,
  purgeAccountData,
  purgeConversationCaches,
  purgePageCaches,
  reopenLocalData,
} from './caches'
import { purgeImageDeliveries } from './deliveries'
import { GENERATION_TASKS_PREFIX, generationTasksKey, REPLY_SEEN_KEY_PREFIX, replySeenKey } from './keys'
import { deviceStorage, tabStorage, unfinishedStorage } from './safe'

const OUTDATED_PAGE_CACHE_PREFIX = 'qc.vnext.swr.v1.'

export const removeKeysWithPrefix = (prefix: string): void => deviceStorage.removeByPrefix(prefix)

/** Removes what older versions left on the device; called once when the application loads. */
export const removeOutdatedCaches = (): void => removeKeysWithPrefix(OUTDATED_PAGE_CACHE_PREFIX)

/**
 * Removes what the device keeps of one user who leaves. Preferences, the works library and the remembered
 * account stay. Without a user only the pending image deliveries and the diagnostics log go.
 */
export function wipeUserLocalData(userId?: string | null): void {
  void purgeImageDeliveries(userId)
  if (userId) {
    closeLocalData(userId)
    clearBootCache(userId)
    purgeConversationCaches(userId)
    purgePageCaches(userId)
    purgeAccountData(userId)
    deviceStorage.remove(replySeenKey(userId))
    deviceStorage.remove(generationTasksKey(userId))
  }
  clearDiagnosticsLog()
}

/**
 * Removes what this tab keeps of a user who has signed out: drafts and questions that were never sent. After an
 * expiry they stay, since their user is about to come back. Every such key names the user between its dots.
 */
export function wipeTabData(userId: string): void {
  const names = [userId, encodeURIComponent(userId)].map(id => `.${id}.`)
  for (const storage of [tabStorage, unfinishedStorage]) {
    for (const key of storage.keys()) {
      if (names.some(name => `${key}.`.includes(name))) storage.remove(key)
    }
  }
  clearPromptHandoff()
  clearFeedbackPrefill()
}

/** Removes the local data of every account that was ever used on the device. */
export function wipeAllLocalData(): void {
  void purgeImageDeliveries()
  clearBootCache()
  purgeConversationCaches()
  purgePageCaches()
  purgeAccountData()
  removeKeysWithPrefix(REPLY_SEEN_KEY_PREFIX)
  removeKeysWithPrefix(GENERATION_TASKS_PREFIX)
  clearDiagnosticsLog()
}

export type UserSwitchGuard = (userId: string | null | undefined) => boolean

/** Told of every change of the signed-in user, it wipes the one who left and answers whether it did. */
export function makeUserSwitchGuard(wipe: (userId: string) => void = wipeUserLocalData): UserSwitchGuard {
  let current: string | null = null
  return userId => {
    const previous = current
    current = userId ?? null
    if (current !== null) reopenLocalData(current)
    if (previous === null || previous === current) return false
    wipe(previous)
    return true
  }
}
