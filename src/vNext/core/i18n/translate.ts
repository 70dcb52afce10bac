import { ZH_DICTIONARY } from '../../i18n/zh'
import { claimFailure } from '../diagnostics/missingPart'
import { deviceStorage } from '../storage/safe'
import { filledTextsOf, translateFilled } from './filledTexts'
import {
  dropAddressLanguage,
  type Language,
  readInitialLanguage,
  storedLanguage,
  UI_LANG_STORAGE_KEY,
} from './language'
import { syncPreviewLanguage } from './preview'

export type TranslateVars = Readonly<Record<string, string | number>>
type Dictionary = Readonly<Record<string, string>>

/** The English comes in parts. Where two hold one key, that of the first pages wins, then that of the others. */
const ENGLISH = {
  firstPages: async () => (await import('../../i18n/en/firstPages')).EN_FIRST_DICTIONARY,
  otherPages: async () => {
    const { EN_OTHER_DICTIONARY, EN_SERVER_TEXTS } = await import('../../i18n/en/otherPages')
    serverTexts = filledTextsOf(EN_SERVER_TEXTS)
    return EN_OTHER_DICTIONARY
  },
  console: async () => (await import('../../i18n/en/console')).EN_CONSOLE_DICTIONARY,
} as const satisfies Readonly<Record<string, () => Promise<Dictionary>>>

type EnglishPart = keyof typeof ENGLISH

const needed = new Set<EnglishPart>(['firstPages'])
const loads = new Map<EnglishPart, Promise<void>>()
const loaded: Partial<Record<EnglishPart, Dictionary>> = {}

/** Null until the texts of the first pages are there. */
let english: Dictionary | null = null
/** The backend sends its texts with the names and numbers in them. */
let serverTexts: ReturnType<typeof filledTextsOf> = []
const listeners = new Set<() => void>()

const initial = readInitialLanguage()
let active: Language = initial.lang
/** Chosen last: its texts may still be on their way. */
let wanted: Language = active
adoptInitialLanguage()

/** Fetched on first use only: a Chinese page never loads the English texts. */
async function loadEnglish(): Promise<void> {
  await Promise.all(Array.from(needed, loadPart))
}

/** Whoever changes the language may stand on any page. */
function loadEnglishToSwitch(): Promise<void> {
  needed.add('otherPages')
  return loadEnglish()
}

function loadPart(part: EnglishPart): Promise<void> {
  const load = loads.get(part) ?? fetchPart(part)
  loads.set(part, load)
  return load
}

async function fetchPart(part: EnglishPart): Promise<void> {
  try {
    loaded[part] = await ENGLISH[part]()
  } catch (error) {
    loads.delete(part)
    throw error
  }
  if (!loaded.firstPages) return
  english = { ...loaded.console, ...loaded.otherPages, ...loaded.firstPages }
  if (active === 'en') tellListeners()
}

/** Called before such a page opens: its texts come with it, and from then on with every change of the language. */
export async function loadPageTexts(): Promise<void> {
  needed.add('otherPages')
  if (wanted === 'en') await loadEnglish()
}

/** The same for the console. */
export async function loadConsoleTexts(): Promise<void> {
  needed.add('console')
  await loadPageTexts()
}

/** Nobody waits for them yet, but what the backend writes may already stand in the chat. */
export function loadPageTextsAhead(): void {
  loadPageTexts().catch(fetchEnglishOnceOnline)
}

/** Settles once the texts of the start language are there; without them the page starts in Chinese texts. */
export const languageReady: Promise<void> =
  active === 'en' ? loadEnglish().catch(fetchEnglishOnceOnline) : Promise.resolve()

// Until then the Chinese keys still say what each control does.
function fetchEnglishOnceOnline(failure: unknown): void {
  // Nobody waits for them: no reason to load the page anew.
  claimFailure(failure)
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
  if (lang === 'en') await loadEnglishToSwitch()
}

/** Switches the interface once the texts of that language are there; rejects when they cannot be loaded. */
export async function setLang(lang: Language): Promise<void> {
  if (!(await switchTo(lang))) return
  deviceStorage.set(UI_LANG_STORAGE_KEY, lang)
  dropAddressLanguage()
  // The entries behind this one may still ask for the other.
  globalThis.addEventListener?.('popstate', dropAddressLanguage)
}

/** Answers whether the language is another now. */
async function switchTo(lang: Language): Promise<boolean> {
  wanted = lang
  // The page may be in English without its texts, which could not be fetched at the start.
  if (lang === active && currentTexts()) return false
  if (lang === 'en') await loadEnglishToSwitch()
  if (lang !== wanted || lang === active) return false
  active = lang
  setDocumentLanguage(lang)
  syncPreviewLanguage(lang)
  tellListeners()
  return true
}

/** Another tab has stored its choice: this one only shows it, unless its address asks for a language. */
async function followOtherTab(): Promise<void> {
  const { lang } = readInitialLanguage()
  try {
    needed.add('otherPages')
    // One by one: each failure that nobody claims would load the page anew, and with it what is being written there.
    if (lang === 'en') for (const part of needed) await loadPart(part)
    // It may have been changed back meanwhile.
    if (lang === readInitialLanguage().lang) await switchTo(lang)
  } catch (error) {
    claimFailure(error)
  }
}

globalThis.addEventListener?.('storage', ({ key }) => {
  if (key === UI_LANG_STORAGE_KEY) void followOtherTab()
})
// Browsers tell nothing to a page that they keep for "back".
globalThis.addEventListener?.('pageshow', ({ persisted }) => {
  if (persisted) void followOtherTab()
})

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
