import { readdirSync, readFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { parseSync } from 'vite'
import { describe, expect, it } from 'vitest'
import { EN_DICTIONARY } from './en'
import { UNTRANSLATED } from './untranslated'
import { ZH_DICTIONARY } from './zh'

const ROOT = join(import.meta.dirname, '..')
const CHINESE = /[\u3400-\u9fff\u3000-\u303f\uff00-\uffef]/
const DATA_FOLDERS = ['i18n', 'demo', 'testing']

const allowed = new Set(UNTRANSLATED.flatMap(({ texts = [] }) => texts))
const dataFiles = new Set(UNTRANSLATED.flatMap(({ files = [] }) => files))
const isKey = (text: string) => Object.hasOwn(EN_DICTIONARY, text) || Object.hasOwn(ZH_DICTIONARY, text)
const used = literalsOfTheSources()

describe('interface texts', () => {
  it('has a translation, or a reason for none, for every Chinese text of the sources', () => {
    const missing = used
      .filter(
        ({ file, text }) => CHINESE.test(text) && !isKey(text) && !allowed.has(text) && !dataFiles.has(file),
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

  it('translates every Chinese key', () => {
    const untranslated = Object.entries(EN_DICTIONARY).filter(
      ([key, english]) => CHINESE.test(key) && key === english,
    )
    expect(untranslated).toEqual([])
  })

  it('lists the keys that no screen shows yet', () => {
    const texts = new Set(used.map(({ text }) => text))
    const unused = Object.keys(EN_DICTIONARY).filter(key => !texts.has(key))
    if (unused.length > 0) console.info(`${unused.length} interface texts are not shown by any screen yet`)
    expect(unused.length).toBeLessThan(Object.keys(EN_DICTIONARY).length)
  })
})

function placeholders(text: string): string[] {
  return [...text.matchAll(/(?<!\{)\{(\w+)\}(?!\})/g)].map(match => match[1] ?? '')
}

function literalsOfTheSources(): { file: string; text: string }[] {
  return readdirSync(ROOT, { recursive: true, encoding: 'utf8' })
    .filter(file => /\.tsx?$/.test(file) && !/\.test\.tsx?$/.test(file))
    .filter(file => !DATA_FOLDERS.some(folder => file.startsWith(`${folder}/`)))
    .flatMap(file => {
      const path = join(ROOT, file)
      const { program } = parseSync(path, readFileSync(path, 'utf8'))
      const texts: string[] = []
      collectTexts(program, texts)
      return texts.map(text => ({ file: relative(ROOT, path), text }))
    })
}

function collectTexts(node: unknown, texts: string[]): void {
  if (Array.isArray(node)) {
    for (const child of node) collectTexts(child, texts)
    return
  }
  if (typeof node !== 'object' || node === null) return
  const { type, value } = node as { type?: string; value?: unknown }
  if (type === 'Literal') {
    if (typeof value === 'string') texts.push(value)
  } else if (type === 'JSXText') texts.push(String(value).trim())
  else if (type === 'TemplateElement') texts.push((value as { cooked?: string }).cooked ?? '')
  else for (const child of Object.values(node)) collectTexts(child, texts)
}
