import { describe, expect, it } from 'vitest'
import { sourceTexts } from '../house/sourceTexts'
import { EN_DICTIONARY as EN_PAGE_TEXTS } from './en'
import { EN_CONSOLE_DICTIONARY } from './en/console'
import { EN_FIRST_DICTIONARY } from './en/firstPages'
import { SERVER_TEXTS } from './serverTexts'
import { UNTRANSLATED } from './untranslated'
import { ZH_DICTIONARY } from './zh'

const CHINESE = /[\u3400-\u9fff\u3000-\u303f\uff00-\uffef]/
/** The page of examples loads the console's texts itself. */
const CONSOLE_FOLDERS = ['admin/', 'shell/entry/kit']
/** The sign-in pages, the chat and what stands around them. */
const FIRST_FOLDERS = ['account/signin/', 'chat/', 'core/', 'shell/']
const DATA_FOLDERS = ['i18n', 'demo', 'testing']

const EN_DICTIONARY = { ...EN_CONSOLE_DICTIONARY, ...EN_PAGE_TEXTS }
const allowed = new Set(UNTRANSLATED.flatMap(({ texts = [] }) => texts))
const dataFiles = new Set(UNTRANSLATED.flatMap(({ files = [] }) => files))
const isKey = (text: string) => Object.hasOwn(EN_DICTIONARY, text) || Object.hasOwn(ZH_DICTIONARY, text)
const used = sourceTexts(path => !DATA_FOLDERS.some(folder => path.startsWith(`${folder}/`)))

describe('interface texts', () => {
  it('has a translation, or a reason for none, for every Chinese text of the sources', () => {
    const missing = used
      .filter(
        ({ file, text, isTableKey }) =>
          CHINESE.test(text) && !isTableKey && !isKey(text) && !allowed.has(text) && !dataFiles.has(file),
      )
      .map(({ file, text }) => `${file}: ${text}`)
    expect(missing).toEqual([])
  })

  it('fills the same placeholders in both languages', () => {
    // Counts of ten thousands read in thousands or millions in English; callers pass both.
    const exceptions = new Set(['{n} 万', '{n} 万字'])
    const differing = Object.entries(EN_DICTIONARY)
      .filter(([key]) => !exceptions.has(key))
      .filter(([key, english]) =>
        placeholders(english).some(name => !placeholders(ZH_DICTIONARY[key] ?? key).includes(name)),
      )
    expect(differing).toEqual([])
  })

  it('has the English of every other page without the console', () => {
    const late = used.filter(
      ({ file, text, isTableKey }) =>
        !isTableKey &&
        !CONSOLE_FOLDERS.some(folder => file.startsWith(folder)) &&
        Object.hasOwn(EN_CONSOLE_DICTIONARY, text) &&
        !Object.hasOwn(EN_PAGE_TEXTS, text),
    )
    expect(late).toEqual([])
  })

  it('has the English of the first pages without that of the others', () => {
    const late = used.filter(
      ({ file, text, isTableKey }) =>
        !isTableKey &&
        FIRST_FOLDERS.some(folder => file.startsWith(folder)) &&
        !CONSOLE_FOLDERS.some(folder => file.startsWith(folder)) &&
        Object.hasOwn(EN_PAGE_TEXTS, text) &&
        !Object.hasOwn(EN_FIRST_DICTIONARY, text),
    )
    expect(late).toEqual([])
  })

  it('translates every Chinese key', () => {
    const untranslated = Object.entries(EN_DICTIONARY).filter(
      ([key, english]) => CHINESE.test(key) && key === english,
    )
    expect(untranslated).toEqual([])
  })

  it('holds no entry that nobody shows', () => {
    const texts = new Set(used.map(({ text }) => text))
    for (const text of SERVER_TEXTS) texts.add(text)
    const unnamed = Object.keys({ ...EN_DICTIONARY, ...ZH_DICTIONARY }).filter(key => !texts.has(key))
    expect(unnamed).toEqual([])
  })
})

function placeholders(text: string): string[] {
  return [...text.matchAll(/(?<!\{)\{(\w+)\}(?!\})/g)].map(match => match[1] ?? '')
}
