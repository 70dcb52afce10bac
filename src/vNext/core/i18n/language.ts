import { deviceStorage } from '../storage/safe'

export type Language = 'zh' | 'en'

export const UI_LANG_STORAGE_KEY = 'parley-ui-lang'

/** Shown untranslated: everyone finds their own language. */
export const LANGUAGE_OPTIONS = [
  { value: 'zh', label: '中文' },
  { value: 'en', label: 'English' },
] as const satisfies readonly { value: Language; label: string }[]

const isLanguage = (value: unknown): value is Language => value === 'zh' || value === 'en'

export function storedLanguage(): Language | null {
  const stored = deviceStorage.get(UI_LANG_STORAGE_KEY)
  return isLanguage(stored) ? stored : null
}

export function readStoredLanguage(): Language {
  return storedLanguage() ?? 'zh'
}

const addressLanguage = () => new URLSearchParams(globalThis.location?.search ?? '').get('lang')

export function readInitialLanguage(): { lang: Language; fromUrl: boolean } {
  const fromUrl = addressLanguage()
  if (isLanguage(fromUrl)) return { lang: fromUrl, fromUrl: true }
  return { lang: readStoredLanguage(), fromUrl: false }
}

/** Whoever has chosen a language keeps it through a reload, whatever the address asked for. */
export function dropAddressLanguage(): void {
  if (addressLanguage() === null) return
  const address = new URL(location.href)
  address.searchParams.delete('lang')
  history.replaceState(history.state, '', address)
}
