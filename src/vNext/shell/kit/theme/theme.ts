import {
  createContext,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react'
import { flushSync } from 'react-dom'
import { deviceStorage } from '../../../core/storage/safe'
import { prefersReducedMotion } from '../ui/motion'

/** In the order of the theme switch; the labels are text keys. */
export const THEME_OPTIONS = [
  { id: 'light', label: '素笺' },
  { id: 'dark', label: '夜黛' },
  { id: 'night', label: '夜晚' },
  { id: 'system', label: '跟随系统' },
] as const

export type ThemeMode = (typeof THEME_OPTIONS)[number]['id']
/** What a mode looks like at this moment. */
export type ResolvedTheme = Exclude<ThemeMode, 'system'>

/** The page's ground, and the bars of browser and phone around it. */
export const THEME_COLORS = {
  light: '#f5f1e8',
  dark: '#20272e',
  night: '#1a1a1e',
} as const satisfies Record<ResolvedTheme, string>

export const THEME_STORAGE_KEY = 'qc.vnext.theme'

/** What a theme builds on. Those of another name have colours of their own as well. */
const BASES = {
  light: 'light',
  dark: 'dark',
  night: 'dark',
} as const satisfies Record<ResolvedTheme, 'light' | 'dark'>

export const themeAttribute = (theme: ResolvedTheme) => BASES[theme]
export const paletteAttribute = (theme: ResolvedTheme) => (theme === BASES[theme] ? undefined : theme)

export function readThemeMode(): ThemeMode {
  const stored = deviceStorage.get(THEME_STORAGE_KEY)
  return THEME_OPTIONS.find(option => option.id === stored)?.id ?? 'system'
}

export function writeThemeMode(mode: ThemeMode): void {
  deviceStorage.set(THEME_STORAGE_KEY, mode)
}

export interface ThemeState {
  readonly mode: ThemeMode
  readonly resolved: ResolvedTheme
  readonly setMode: (mode: ThemeMode) => void
}

export const ThemeContext = createContext<ThemeState>({
  mode: 'system',
  resolved: 'light',
  setMode: () => {},
})

export const useTheme = (): ThemeState => useContext(ThemeContext)

export function useThemeModeState(): ThemeState {
  const [mode, keepMode] = useState(readThemeMode)
  const isSystemDark = useSyncExternalStore(watchSystemTheme, systemPrefersDark)
  const setMode = useCallback((next: ThemeMode) => {
    keepMode(next)
    writeThemeMode(next)
  }, [])
  useEffect(() => {
    const follow = () => changeAtOnce(() => keepMode(readThemeMode()))
    return watchOtherTabs([THEME_STORAGE_KEY], follow)
  }, [])
  const resolved = resolveTheme(mode, isSystemDark)
  return useMemo(() => ({ mode, resolved, setMode }), [mode, resolved, setMode])
}

/** Puts on the theme that the user chose, in one animated step. */
export function applyThemeMode(mode: ThemeMode, setMode: (mode: ThemeMode) => void): void {
  withViewTransition(() => {
    paintTheme(resolveTheme(mode, systemPrefersDark()))
    setMode(mode)
  })
}

/** Marks the document and the application's root element, and replaces what the first paint set inline. */
export function paintTheme(theme: ResolvedTheme): void {
  const root = document.documentElement
  const palette = paletteAttribute(theme)
  for (const element of [root, document.querySelector('.vnext')]) {
    element?.setAttribute('data-theme', themeAttribute(theme))
    if (palette) element?.setAttribute('data-palette', palette)
    else element?.removeAttribute('data-palette')
  }
  root.style.background = THEME_COLORS[theme]
  root.style.colorScheme = themeAttribute(theme)
}

/** Fades from the page as it is to the page after `update`, where the browser can and the user likes motion. */
export function withViewTransition(update: () => unknown): void {
  if (!document.startViewTransition || prefersReducedMotion()) {
    changeAtOnce(update)
    return
  }
  // The browser takes its picture when the callback returns: React must have drawn by then.
  const transition = document.startViewTransition(() => changeAtOnce(update) as Promise<void> | undefined)
  transition.ready.catch(() => {
    // Skipped, for instance in a hidden tab; the update has run all the same.
  })
}

/** Every part of the page takes its new colours in the same moment; on their own, buttons and rows would lag. */
function changeAtOnce<T>(update: () => T): T {
  const root = document.documentElement
  root.classList.add('is-repainted')
  try {
    return flushSync(update)
  } finally {
    // Reading a size makes the browser settle the new styles while nothing may move.
    void root.offsetWidth
    root.classList.remove('is-repainted')
  }
}

/** Tells under which of the keys another tab has stored something, or may have. */
export function watchOtherTabs(keys: readonly string[], onStored: (key: string) => void): () => void {
  const hear = ({ key }: StorageEvent) => {
    if (key !== null && keys.includes(key)) onStored(key)
  }
  // Browsers tell nothing to a page that they keep for "back".
  const lookAgain = ({ persisted }: PageTransitionEvent) => {
    if (persisted) for (const key of keys) onStored(key)
  }
  addEventListener('storage', hear)
  addEventListener('pageshow', lookAgain)
  return () => {
    removeEventListener('storage', hear)
    removeEventListener('pageshow', lookAgain)
  }
}

function resolveTheme(mode: ThemeMode, isSystemDark: boolean): ResolvedTheme {
  if (mode !== 'system') return mode
  return isSystemDark ? 'dark' : 'light'
}

function systemThemeQuery(): MediaQueryList | null {
  try {
    return window.matchMedia('(prefers-color-scheme: dark)')
  } catch {
    // A browser that cannot tell gets the light theme.
    return null
  }
}

const systemPrefersDark = (): boolean => systemThemeQuery()?.matches ?? false

function watchSystemTheme(onChange: () => void): () => void {
  const query = systemThemeQuery()
  const follow = () => changeAtOnce(onChange)
  query?.addEventListener('change', follow)
  return () => query?.removeEventListener('change', follow)
}
