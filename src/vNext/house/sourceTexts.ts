import { parseSync } from 'vite'
import type { SourceFile } from './sources'
import { sourceFiles } from './sources'

export interface SourceText {
  /** The file that holds it. */
  readonly file: string
  readonly text: string
  /** Names an entry of a table; some are shown, some are not. */
  readonly isTableKey?: boolean
}

/** Every text of the code below a folder or beside some folders, as the compiler reads it; comments are none. */
export function sourceTexts(isWanted: (path: string) => boolean): SourceText[] {
  return sourceFiles(/(?<!\.test)\.tsx?$/)
    .filter(({ path }) => isWanted(path))
    .flatMap(textsOf)
}

function textsOf({ path, text }: SourceFile): SourceText[] {
  const texts: Omit<SourceText, 'file'>[] = []
  collectTexts(parseSync(path, text).program, texts)
  return texts.map(found => ({ ...found, file: path }))
}

function collectTexts(node: unknown, texts: Omit<SourceText, 'file'>[]): void {
  if (Array.isArray(node)) {
    for (const child of node) collectTexts(child, texts)
    return
  }
  if (typeof node !== 'object' || node === null) return
  const { type, value, key } = node as { type?: string; value?: unknown; key?: unknown }
  if (type === 'Literal') {
    if (typeof value === 'string') texts.push({ text: value })
  } else if (type === 'JSXText') texts.push({ text: String(value).trim() })
  else if (type === 'TemplateElement') texts.push({ text: (value as { cooked?: string }).cooked ?? '' })
  else {
    const { name } = (key ?? {}) as { name?: string }
    if (type === 'Property' && name) texts.push({ text: name, isTableKey: true })
    for (const child of Object.values(node)) collectTexts(child, texts)
  }
}
