import { ZH_DICTIONARY } from '../../i18n/zh'
import { deviceStorage } from '../storage/safe'
import { filledTextsOf, translateFilled } from './filledTexts'
import { type Language, readInitialLanguage, storedLanguage, UI_LANG_STORAGE_KEY } from './language'
import { syncPreviewLanguage } from './preview'

export type TranslateVars = Readonly<Record<string, string | number>>
type Dictionary = Readonly<Record<string, string>>

let english: Dictionary | null = null
/** The backend sends its texts with the names and numbers in them. */
let serverTexts: ReturnType<typeof filledTextsOf> = []
let englishLoad: Promise<void> | null = null
const listeners = new Set<() => void>()

const initial = readInitialLanguage()
let active: Language = initial.lang
/** Chosen last: its texts may still be on their way. */
let wanted: Language = active
adoptInitialLanguage()

let needsConsoleTexts = false

async function fetchEnglish(): Promise<Dictionary> {
  const [{ EN_DICTIONARY, EN_SERVER_TEXTS }, others] = await Promise.all([
    import('../../i18n/en'),
    needsConsoleTexts ? import('../../i18n/en/console') : null,
  ])
  serverTexts = filledTextsOf(EN_SERVER_TEXTS)
  return { ...others?.EN_CONSOLE_DICTIONARY, ...EN_DICTIONARY }
}

/** Fetched on first use only: a Chinese page never loads the English texts. */
function loadEnglish(): Promise<void> {
  englishLoad ??= fetchEnglish().then(
    texts => {
      english = texts
      if (active === 'en') tellListeners()
    },
    error => {
      englishLoad = null
      throw error
    },
  )
  return englishLoad
}

/** Called before the console opens: its texts come with it, and from then on with every change of the language. */
export async function loadConsoleTexts(): Promise<void> {
  if (!needsConsoleTexts) {
    needsConsoleTexts = true
    englishLoad = null
  }
  if (wanted === 'en') await loadEnglish()
}

/** Settles once the texts of the start language are there; without them the page starts in Chinese texts. */
export const languageReady: Promise<void> =
  active === 'en' ? loadEnglish().catch(fetchEnglishOnceOnline) : Promise.resolve()

// Until then the Chinese keys still say what each control does.
function fetchEnglishOnceOnline(): void {
  const retry = () => void loadEnglish().catch(fetchEnglishOnceOnline)
  globalThis.addEventListener?.('online', retry, { once: true })
}

export function currentLanguage(): Language {
  return active
}

/** The texts in use; null while those of the language are missing. */
export const currentTexts = (): Dictionary | null => (active === 'en' ? english : ZH_DICTIONARY)

/** The text of a key in the active language. Callers pass every value that any language's text may use. */
export function translate(key: string, vars?: TranslateVars): string {
  const translated =
    active === 'en' ? (entry(english, key) ?? translateFilled(key, serverTexts, translate)) : undefined
  const text = translated ?? entry(ZH_DICTIONARY, key) ?? key
  // In one go: a name such as "{amount}" that a user gave themselves is not filled in turn.
  return vars ? text.replace(/\{(\w+)\}/g, (place, name) => readable(vars[name] ?? place)) : text
}

/** Without the marks that turn the direction of letters: one in a name would turn the amount behind it as well. */
const readable = (value: string | number): string =>
  String(value).replace(/[\u202a-\u202e\u2066-\u2069]/g, '')

// Server texts pass through here too, and one may be called "constructor".
function entry(dictionary: Dictionary | null, key: string): string | undefined {
  return dictionary && Object.hasOwn(dictionary, key) ? dictionary[key] : undefined
}

/** Settles once a switch to that language needs nothing from the network; rejects when its texts cannot be loaded. */
export const prepareLang = async (lang: Language): Promise<void> => {
  if (lang === 'en') await loadEnglish()
}

/** Switches the interface once the texts of that language are there; rejects when they cannot be loaded. */
export async function setLang(lang: Language): Promise<void> {
  wanted = lang
  // The page may be in English without its texts, which could not be fetched at the start.
  if (lang === active && currentTexts()) return
  if (lang === 'en') await loadEnglish()
  if (lang !== wanted || lang === active) return
  active = lang
  deviceStorage.set(UI_LANG_STORAGE_KEY, lang)
  setDocumentLanguage(lang)
  syncPreviewLanguage(lang)
  tellListeners()
}

function tellListeners(): void {
  for (const listener of [...listeners]) listener()
}

export function onLanguageChange(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function setDocumentLanguage(lang: Language): void {
  globalThis.document?.documentElement.setAttribute('lang', lang === 'zh' ? 'zh-CN' : 'en')
}

function adoptInitialLanguage(): void {
  setDocumentLanguage(active)
  syncPreviewLanguage(active)
  // A language from the address lasts for this page alone.
  if (!initial.fromUrl) deviceStorage.set(UI_LANG_STORAGE_KEY, active)
  else if (storedLanguage() === null) deviceStorage.remove(UI_LANG_STORAGE_KEY)
}
