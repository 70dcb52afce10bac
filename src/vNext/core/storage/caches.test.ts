// @vitest-environment jsdom
import 'fake-indexeddb/auto'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import type { ChatItem } from '../api/types'
import {
  CONVERSATION_CACHE_LIMIT,
  PAGE_CACHE_EVENT,
  PAGE_CACHE_MAX_BYTES,
  prepareItemsForCache,
  purgeConversationCaches,
  readBootCache,
  readChatSelection,
  readConversationCache,
  readConversationCacheIndex,
  readPageCache,
  reopenLocalData,
  saveConversationCache,
  writeBootCache,
  writeChatSelection,
  writePageCache,
} from './caches'
import {
  accountDataKey,
  bootCacheKey,
  chatSelectionKey,
  favoriteModelsPrefKey,
  generationTasksKey,
  keptViewsKey,
  NOTICES_AFTER_KEY,
  pageCacheKey,
  pendingCancelsKey,
  replySeenKey,
} from './keys'
import { deviceStorage } from './safe'
import { makeUserSwitchGuard, wipeAllLocalData, wipeTabData, wipeUserLocalData } from './wipe'

/**
 * A settled message with text, which the caches keep as it is; a test overrides just the fields it
 * is about.
 */
const item = (fields: Partial<ChatItem> = {}): ChatItem => ({
  id: 'm1',
  role: 'user',
  content: '你好',
  status: 'completed',
  createdAt: '2026-09-08T00:00:00Z',
  ...fields,
})
const bootState = { models: [], conversations: [], conversationId: 'c1', items: [item()] }

/** The next `count` writes fail as on a full device. */
function refuseWrites(count: number) {
  // The original must be fetched before the spy replaces it. Both `localStorage` and
  // `sessionStorage` inherit this method, so writes to either use up `count`.
  const write = Storage.prototype.setItem
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (this: Storage, key, value) {
    if (count-- > 0) throw new DOMException('full', 'QuotaExceededError')
    write.call(this, key, value)
  })
}

// This empties the storages but not the set of closed users in `caches.ts`, which lives as long as
// the module.
beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
})
afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

it('tells a new chat from nothing stored', () => {
  expect(readChatSelection('u1', 'chat')).toBeNull()
  writeChatSelection('u1', 'chat', null)
  expect(readChatSelection('u1', 'chat')).toEqual({ conversationId: null })
  // A number is valid JSON but no conversation id. The device's copy is read first, so the null
  // that the tab still holds does not answer in its place.
  localStorage.setItem(chatSelectionKey('u1', 'chat'), '7')
  expect(readChatSelection('u1', 'chat')).toBeNull()
})

it('finds the open conversation again after an expired sign-in, and not after a sign-out', () => {
  // Opened explicitly at the start and again at the end, because a user left closed would have
  // their writes dropped without an error.
  reopenLocalData('u1')
  writeChatSelection('u1', 'chat', 'c1')
  // The selection was written to the device and to the tab. This wipe spares the tab's copy, which
  // then answers; `wipeTabData` takes that one too.
  wipeUserLocalData('u1')
  expect(readChatSelection('u1', 'chat')).toEqual({ conversationId: 'c1' })
  wipeTabData('u1')
  expect(readChatSelection('u1', 'chat')).toBeNull()
  reopenLocalData('u1')
})

// Both spellings are pinned, since a changed key would leave stored data where no reader finds
// them.
it('encodes the user in account keys alone', () => {
  expect(accountDataKey('a/b c', 'x')).toBe('qc.vnext.accountdata.v2.a%2Fb%20c.x')
  expect(pageCacheKey('a/b c', 'x')).toBe('qc.vnext.pagecache.v1.a/b c.x')
})

describe('boot cache', () => {
  it('needs its three lists', () => {
    writeBootCache('u1', bootState)
    expect(readBootCache('u1')).toMatchObject({ conversationId: 'c1', groups: null, items: [{ id: 'm1' }] })
    // Valid JSON without `items` counts as nothing stored, so the chat never paints from half a
    // record.
    localStorage.setItem(bootCacheKey('u1'), '{"models":[],"conversations":[]}')
    expect(readBootCache('u1')).toBeNull()
  })

  it('gives up other boot caches for room', () => {
    writeBootCache('u2', bootState)
    // The first attempt fails, `storeWithRoom` clears the boot caches of all users, and the second
    // attempt succeeds.
    refuseWrites(1)
    writeBootCache('u1', bootState)
    expect([readBootCache('u1')?.conversationId, readBootCache('u2')]).toEqual(['c1', null])
  })
})

describe('conversation caches', () => {
  it('keeps settled items without the pictures of this device', () => {
    const stored = { id: 'i1', url: '/i1' }
    const inline = { dataUrl: 'data:,' }
    // A failed message without text is dropped. Of the three pictures in "mixed" the stored one
    // stays and two are counted as omitted. A streaming message with text is kept as completed,
    // because no stream will go on in a cached copy.
    const items = prepareItemsForCache([
      item({ id: 'empty', status: 'failed', content: '' }),
      item({ id: 'mixed', images: [inline, stored, inline] }),
      item({ id: 'running', status: 'streaming', images: [inline], error: undefined }),
    ])
    expect(
      items.map(({ id, status, images, imagesOmitted }) => ({ id, status, images, imagesOmitted })),
    ).toEqual([
      { id: 'mixed', status: 'completed', images: [stored], imagesOmitted: 2 },
      { id: 'running', status: 'completed', images: undefined, imagesOmitted: 1 },
    ])
    // The last 50 of 60 are kept, so the first ten, 0 to 9, fall away.
    expect(prepareItemsForCache(Array.from({ length: 60 }, (_, n) => item({ id: `${n}` })))[0]?.id).toBe('10')
  })

  it('forgets the oldest beyond the limit, and a conversation with nothing to keep', () => {
    // The loop runs from 0 to the limit inclusive, 31 saves for 30 places, so "c0", the oldest,
    // has to go.
    for (let n = 0; n <= CONVERSATION_CACHE_LIMIT; n++) saveConversationCache('u1', `c${n}`, [item()])
    expect(readConversationCache('u1', 'c0')).toBeNull()
    expect(readConversationCacheIndex('u1')).toHaveLength(CONVERSATION_CACHE_LIMIT)

    // A streaming message without text leaves nothing to store, so the save removes the earlier
    // copy and its index entry.
    saveConversationCache('u1', 'c5', [item({ status: 'streaming', content: '' })])
    expect(readConversationCache('u1', 'c5')).toBeNull()
    expect(readConversationCacheIndex('u1')).not.toContain('c5')
  })

  it('purges user 12 without touching user 123', () => {
    saveConversationCache('12', 'c1', [item()])
    saveConversationCache('123', 'c1', [item()])
    // The purge works by key prefix, which must end the id with a separator; a bare "12" would
    // match "123" as well.
    purgeConversationCaches('12')
    expect([readConversationCache('12', 'c1'), readConversationCacheIndex('12')]).toEqual([null, []])
    expect(readConversationCache('123', 'c1')?.items).toHaveLength(1)
  })
})

it('on a full device copies give way to what is no copy', () => {
  saveConversationCache('u1', 'c1', [item()])
  refuseWrites(1)
  // The epoch cannot be loaded again from the backend as a copy can, so the write has to succeed
  // at the copy's expense.
  expect(deviceStorage.set('qc.vnext.web.auth-epoch.v1', '2')).toBe(true)
  expect(readConversationCache('u1', 'c1')).toBeNull()
})

describe('page cache', () => {
  it('announces every page but stores none that is too long or no JSON', () => {
    const heard: unknown[] = []
    const listen = (event: Event) => heard.push((event as CustomEvent).detail)
    addEventListener(PAGE_CACHE_EVENT, listen)
    // The limit applies to the whole JSON text, so a string of exactly this length is already too
    // long once wrapped. The event goes out before that check, but after the serialising, where
    // the bigint below throws; so "usage" is announced and "keys" is not.
    const long = 'x'.repeat(PAGE_CACHE_MAX_BYTES)
    writePageCache('u1', 'wallet', null)
    writePageCache('u1', 'usage', long)
    writePageCache('u1', 'keys', 1n)
    removeEventListener(PAGE_CACHE_EVENT, listen)

    expect(heard).toEqual([
      { userId: 'u1', key: 'wallet', data: null },
      { userId: 'u1', key: 'usage', data: long },
    ])
    // Null is a valid page: the reader asks whether `data` is present, not whether it holds
    // something.
    expect(readPageCache('u1', 'wallet')).toMatchObject({ data: null })
    expect([readPageCache('u1', 'usage'), readPageCache('u1', 'keys')]).toEqual([null, null])
  })

  it('gives up the user’s other pages for room', () => {
    writePageCache('u1', 'old', 1)
    // Here the room comes from this user's own pages, unlike the boot cache, which gives up those
    // of everybody.
    refuseWrites(1)
    writePageCache('u1', 'new', 2)
    expect([readPageCache('u1', 'old'), readPageCache('u1', 'new')?.data]).toEqual([null, 2])
  })
})

describe('wipes', () => {
  const fill = (userId: string) => {
    writeBootCache(userId, bootState)
    writeChatSelection(userId, 'tavern', 'c1')
    saveConversationCache(userId, 'c1', [item()])
    writePageCache(userId, 'wallet', 1)
    // These entries are written directly. The last is a preference, which the wipes below must
    // leave standing.
    for (const key of [pendingCancelsKey, replySeenKey, generationTasksKey, favoriteModelsPrefKey]) {
      localStorage.setItem(key(userId), '1')
    }
  }
  const storedKeys = () => Object.keys(localStorage).sort()

  it('takes everything of the user who leaves but the preferences, and no late write', () => {
    const guard = makeUserSwitchGuard()
    // The guard has to know the user before it can notice them leaving. It answers true only for
    // the step from "u1" to nobody, and false for the same user again and for the later sign-in.
    guard('u1')
    fill('u1')
    expect(guard('u1')).toBe(false)
    expect(guard(null)).toBe(true)
    expect(storedKeys()).toEqual([favoriteModelsPrefKey('u1')])

    // These stand for delayed writers that fire after the sign-out; each must find the user closed
    // and store nothing.
    writeBootCache('u1', bootState)
    writeChatSelection('u1', 'chat', 'c1')
    saveConversationCache('u1', 'c1', [item()])
    writePageCache('u1', 'wallet', 1)
    expect(storedKeys()).toEqual([favoriteModelsPrefKey('u1')])

    expect(guard('u1')).toBe(false)
    // Signing in again has reopened the user; the value 2 shows that this write, not the earlier
    // 1, is what is read.
    writePageCache('u1', 'wallet', 2)
    expect(readPageCache('u1', 'wallet')?.data).toBe(2)
  })

  it('without a user leaves every account alone; the wipe of all takes them all', () => {
    fill('u2')
    fill('u3')
    localStorage.setItem(NOTICES_AFTER_KEY, 'x')
    const before = storedKeys()
    // The purge helpers take everybody's data when called without a user, so a missing id must not
    // be passed on to them from here.
    wipeUserLocalData()
    expect(storedKeys()).toEqual(before)
    wipeAllLocalData()
    expect(storedKeys()).toEqual(
      [NOTICES_AFTER_KEY, favoriteModelsPrefKey('u2'), favoriteModelsPrefKey('u3')].sort(),
    )
  })
})

it('a sign-out takes from the tab what its user typed, and nothing of anybody else', () => {
  const typed = ['qc.vnext.chat.draft.u1.new', 'qc.vnext.chat.unsent.v2.u1', keptViewsKey('u1')]
  // User "u12" shares its beginning with "u1", so the match has to include the dot after the id.
  // The list is already in sorted order, as the comparison needs.
  const others = ['qc.update.skipped', 'qc.vnext.chat.draft.u12.new']
  for (const key of [...typed, ...others]) sessionStorage.setItem(key, 'text')
  wipeTabData('u1')
  expect(Object.keys(sessionStorage).sort()).toEqual(others)
})

it('a phone keeps what its user typed when it ends the app, until they sign out', async () => {
  vi.stubGlobal('Capacitor', { isNativePlatform: () => true })
  // The modules imported at the top were evaluated without the `Capacitor` global. Resetting the
  // registry makes the imports below load fresh copies that see it.
  vi.resetModules()
  const { unfinishedStorage } = await import('./safe')
  const { wipeTabData } = await import('./wipe')
  const draft = 'qc.vnext.chat.draft.u1.new'
  localStorage.setItem(favoriteModelsPrefKey('u1'), '1')
  // On a full device it takes the place of what the backend has as well.
  localStorage.setItem(pageCacheKey('u1', 'wallet'), '1')
  refuseWrites(1)
  unfinishedStorage.set(draft, 'text')
  // Stands for the end of the app, which loses the tab's storage; the draft must come back from
  // `localStorage`.
  sessionStorage.clear()
  expect(unfinishedStorage.get(draft)).toBe('text')
  wipeTabData('u1')
  // The draft went with the sign-out and the page copy is gone as well, which leaves the
  // preference.
  expect(Object.keys(localStorage)).toEqual([favoriteModelsPrefKey('u1')])
})
