import { createContext, type ReactNode, useContext, useMemo, useSyncExternalStore } from 'react'
import type { Language } from './language'
import { currentLanguage, onLanguageChange, setLang, translate } from './translate'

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
  // A new record at each switch: every component that reads it renders again in the new language.
  const value = useMemo(
    () => ({ lang, setLang, t: (...args: Parameters<typeof translate>) => translate(...args) }),
    [lang],
  )
  return <LanguageContext value={value}>{children}</LanguageContext>
}

export function useI18n(): LanguageContextValue {
  return useContext(LanguageContext)
}
