import type { SearchSource } from '../../core/api/types'

/** Fenced blocks (an open one reaches to the end) and code spans within one line. */
const CODE = /```[\s\S]*?(```|$)|`[^`\n]*`/g

/** An answer as the renderer takes it: formulas between dollar signs, citation marks as links. */
export function prepareMarkdown(text: string, sources: readonly SearchSource[] = []): string {
  const withFormulas = text.includes('\\') ? splitOutsideCode(text, useDollarSigns) : text
  if (sources.length === 0) return withFormulas
  return splitOutsideCode(withFormulas, stretch => linkCitations(stretch, sources))
}

type Change = (stretch: string) => string

interface Done {
  readonly source: string
  readonly changed: string
}

const NOTHING_DONE: Done = { source: '', changed: '' }

/** What each change made of the last text, up to its last code: an answer that grows need not start over. */
const lastDone = new WeakMap<Change, Done>()

/** Applies a change to everything but code. */
export function splitOutsideCode(text: string, change: Change): string {
  const last = lastDone.get(change) ?? NOTHING_DONE
  let done = text.slice(0, last.source.length) === last.source ? last : NOTHING_DONE
  let { changed } = done
  let position = done.source.length
  CODE.lastIndex = position
  for (let code = CODE.exec(text); code; code = CODE.exec(text)) {
    changed += change(text.slice(position, code.index)) + code[0]
    position = code.index + code[0].length
    // At the very end an open fence may go on, and two backticks may become three.
    if (position === text.length) break
    done = { source: text.slice(0, position), changed }
  }
  lastDone.set(change, done)
  return changed + change(text.slice(position))
}

export function linkCitations(text: string, sources: readonly SearchSource[]): string {
  // What stands before a parenthesis is a link already.
  return text.replace(/\[(\d+)\](?!\()/g, (mark, number) => {
    const source = sources.find(({ index }) => index === Number(number))
    return source?.url ? `[${mark}](${linkTarget(source.url)})` : mark
  })
}

function useDollarSigns(text: string): string {
  return text
    .replace(/\\\[([\s\S]*?)\\\]/g, (_, formula) => `$$${formula}$$`)
    .replace(/\\\(([\s\S]*?)\\\)/g, (_, formula) => `$${formula}$`)
}

/** Without the characters that would end the address early. */
function linkTarget(url: string): string {
  return url
    .trim()
    .replace(/[\s()<>\\]/g, character => `%${character.charCodeAt(0).toString(16).toUpperCase()}`)
}
