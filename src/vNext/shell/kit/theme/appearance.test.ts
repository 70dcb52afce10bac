// @vitest-environment jsdom
import { beforeEach, describe, expect, it } from 'vitest'
import { createAppearanceStore } from './appearance'
import {
  APPEARANCE_V1_KEY,
  accountAppearanceKey,
  DEFAULT_APPEARANCE,
  DEFAULT_MESSAGE_META,
  DEVICE_APPEARANCE_KEY,
  readAppearance,
} from './appearancePrefs'
import { paintTheme, readThemeMode, THEME_STORAGE_KEY } from './theme'

beforeEach(() => localStorage.clear())
const store = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value))
const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null')

describe('appearance', () => {
  it('moves the record of an old build into today’s', () => {
    store(APPEARANCE_V1_KEY, { fontScale: 'large', chatMode: 'plain', meta: { showCost: true } })
    const migrated = {
      fontScale: 'large',
      chatMode: 'plain',
      meta: { ...DEFAULT_MESSAGE_META, showCost: true },
    }
    expect(readAppearance(null)).toMatchObject(migrated)
    expect(stored(DEVICE_APPEARANCE_KEY)).toEqual(migrated)
    expect(localStorage.getItem(APPEARANCE_V1_KEY)).toBeNull()
  })

  it('prefers today’s record, and drops from it what it does not know', () => {
    store(APPEARANCE_V1_KEY, { fontScale: 'large' })
    store(DEVICE_APPEARANCE_KEY, { fontScale: 'huge', meta: { showCost: true, showAvatar: 1, extra: 1 } })
    expect(readAppearance(null)).toEqual({
      ...DEFAULT_APPEARANCE,
      meta: { ...DEFAULT_MESSAGE_META, showCost: true },
    })
    expect(localStorage.getItem(APPEARANCE_V1_KEY)).toBeNull()
  })

  it('keeps avatars for each account', () => {
    store(accountAppearanceKey('a/b'), { userAvatar: { kind: 'emoji', value: '' } })
    const appearance = createAppearanceStore('a/b')
    expect(appearance.get().userAvatar).toEqual(DEFAULT_APPEARANCE.userAvatar)
    appearance.setters.setUserAvatar({ kind: 'emoji', value: '🐟' })
    appearance.setters.setFontScale('small')
    expect(readAppearance('a/b')).toMatchObject({ fontScale: 'small', userAvatar: { value: '🐟' } })
    expect(readAppearance('other')).toMatchObject({ fontScale: 'small', userAvatar: { value: 'initial' } })
  })

  it.each([
    [
      'keeps what another tab has chosen',
      [DEVICE_APPEARANCE_KEY, accountAppearanceKey('a')].map(key => new StorageEvent('storage', { key })),
    ],
    ['also on the way "back"', [Object.assign(new Event('pageshow'), { persisted: true })]],
  ])('%s', (_, news) => {
    const [here, there] = [createAppearanceStore('a'), createAppearanceStore('a')]
    here.subscribe(() => {})
    there.setters.setFontScale('large')
    there.setters.setUserAvatar({ kind: 'emoji', value: '🐟' })
    for (const event of news) dispatchEvent(event)
    here.setters.setChatMode('plain')
    here.setters.setAiAvatar({ kind: 'preset', value: 'night' })
    expect(readAppearance('a')).toMatchObject({ fontScale: 'large', userAvatar: { value: '🐟' } })
  })

  it('shows a new avatar to signed-out users without storing it', () => {
    const appearance = createAppearanceStore(null)
    appearance.setters.setAiAvatar({ kind: 'preset', value: 'night' })
    expect(appearance.get().aiAvatar.value).toBe('night')
    expect(localStorage).toHaveLength(0)
  })
})

describe('theme', () => {
  it.each([
    ['night', 'night'],
    ['sepia', 'system'],
    [null, 'system'],
  ])('reads a stored %j as %s', (value, mode) => {
    if (value) localStorage.setItem(THEME_STORAGE_KEY, value)
    expect(readThemeMode()).toBe(mode)
  })

  it('replaces everything that the first paint and the last theme left on the document', () => {
    const root = document.documentElement
    paintTheme('night')
    expect({ ...root.dataset }).toEqual({ theme: 'dark', palette: 'night' })
    paintTheme('light')
    expect({ ...root.dataset }).toEqual({ theme: 'light' })
    expect([root.style.background, root.style.colorScheme]).toEqual(['rgb(245, 241, 232)', 'light'])
  })
})
