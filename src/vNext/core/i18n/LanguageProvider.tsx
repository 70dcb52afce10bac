import { createContext, type ReactNode, useContext, useMemo, useSyncExternalStore } from 'react'
import type { Language } from './language'
import { currentLanguage, currentTexts, onLanguageChange, setLang, translate } from './translate'

interface LanguageContextValue {
  readonly lang: Language
  readonly setLang: typeof setLang
  readonly t: typeof translate
}

export const LanguageContext = createContext<LanguageContextValue>({
  lang: currentLanguage(),
  setLang,
  t: translate,
})

export function LanguageProvider({ children }: { children: ReactNode }) {
  const lang = useSyncExternalStore(onLanguageChange, currentLanguage)
  const texts = useSyncExternalStore(onLanguageChange, currentTexts)
  // A new record whenever the texts change: every component that reads it renders again with them.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `translate` reads the texts by itself
  const value = useMemo(
    () => ({ lang, setLang, t: (...args: Parameters<typeof translate>) => translate(...args) }),
    [lang, texts],
  )
  return <LanguageContext value={value}>{children}</LanguageContext>
}

export function useI18n(): LanguageContextValue {
  return useContext(LanguageContext)
}
