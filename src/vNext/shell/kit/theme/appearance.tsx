import { createContext, type ReactNode, useContext, useEffect, useMemo, useSyncExternalStore } from 'react'
import { resetUserTransientState } from '../inbox/userState'
import {
  type AppearancePrefs,
  type AvatarChoice,
  accountAppearanceKey,
  type ChatMode,
  DEFAULT_APPEARANCE,
  DEVICE_APPEARANCE_KEY,
  type FontScale,
  type MessageMetaKey,
  readAppearance,
  writeAccountAppearance,
  writeDeviceAppearance,
} from './appearancePrefs'
import { paletteAttribute, type ResolvedTheme, themeAttribute, watchOtherTabs } from './theme'

export * from './appearancePrefs'

interface AppearanceSetters {
  readonly setFontScale: (fontScale: FontScale) => void
  readonly setChatMode: (chatMode: ChatMode) => void
  readonly setMetaToggle: (key: MessageMetaKey, on: boolean) => void
  readonly setUserAvatar: (choice: AvatarChoice) => void
  readonly setAiAvatar: (choice: AvatarChoice) => void
}

export type Appearance = AppearancePrefs & AppearanceSetters

export const AppearanceContext = createContext<Appearance>({
  ...DEFAULT_APPEARANCE,
  setFontScale: () => {},
  setChatMode: () => {},
  setMetaToggle: () => {},
  setUserAvatar: () => {},
  setAiAvatar: () => {},
})

export const useAppearance = (): Appearance => useContext(AppearanceContext)

export function useAppearanceState(userId: string | null): Appearance {
  const store = useMemo(() => createAppearanceStore(userId), [userId])
  const prefs = useSyncExternalStore(store.subscribe, store.get)
  return useMemo(() => ({ ...prefs, ...store.setters }), [prefs, store])
}

interface AppearanceProviderProps {
  readonly userId: string | null
  readonly theme: ResolvedTheme
  readonly children: ReactNode
}

/** The application's root element: theme, text size and everything that floats live inside it. */
export function AppearanceProvider({ userId, theme, children }: AppearanceProviderProps) {
  const appearance = useAppearanceState(userId)
  useEffect(() => () => resetUserTransientState(userId, null), [userId])
  return (
    <AppearanceContext value={appearance}>
      <div
        className="vnext"
        data-theme={themeAttribute(theme)}
        data-palette={paletteAttribute(theme)}
        data-font={appearance.fontScale}
      >
        {children}
      </div>
    </AppearanceContext>
  )
}

/** The appearance of one user; each change is stored at once. Signed out, avatars last for this page alone. */
export function createAppearanceStore(userId: string | null) {
  let prefs = readAppearance(userId)
  const listeners = new Set<() => void>()

  const change = (changed: Partial<AppearancePrefs>) => {
    prefs = { ...prefs, ...changed }
    for (const listener of [...listeners]) listener()
  }
  const changeDevice = (changed: Partial<AppearancePrefs>) => {
    change(changed)
    writeDeviceAppearance(prefs)
  }
  const changeAccount = (changed: Partial<AppearancePrefs>) => {
    change(changed)
    if (userId) writeAccountAppearance(userId, prefs)
  }

  /** What another tab has chosen stays chosen when this one stores its own. */
  const follow = (key: string) => {
    const { userAvatar, aiAvatar, ...device } = readAppearance(userId)
    change(key === DEVICE_APPEARANCE_KEY ? device : { userAvatar, aiAvatar })
  }
  const keys = [DEVICE_APPEARANCE_KEY, ...(userId ? [accountAppearanceKey(userId)] : [])]
  let stopFollowing = () => {}

  const setters: AppearanceSetters = {
    setFontScale: fontScale => changeDevice({ fontScale }),
    setChatMode: chatMode => changeDevice({ chatMode }),
    setMetaToggle: (key, on) => changeDevice({ meta: { ...prefs.meta, [key]: on } }),
    setUserAvatar: userAvatar => changeAccount({ userAvatar }),
    setAiAvatar: aiAvatar => changeAccount({ aiAvatar }),
  }
  return {
    get: () => prefs,
    subscribe: (listener: () => void) => {
      if (listeners.size === 0) stopFollowing = watchOtherTabs(keys, follow)
      listeners.add(listener)
      return () => {
        listeners.delete(listener)
        if (listeners.size === 0) stopFollowing()
      }
    },
    setters,
  }
}
