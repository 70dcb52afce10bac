import type { SearchSource } from '../../core/api/types'

/** Fenced blocks (an open one reaches to the end) and code spans within one line. */
const CODE = /(```[\s\S]*?(?:```|$)|`[^`\n]*`)/

/** An answer as the renderer takes it: formulas between dollar signs, citation marks as links. */
export function prepareMarkdown(text: string, sources: readonly SearchSource[] = []): string {
  const withFormulas = text.includes('\\') ? splitOutsideCode(text, useDollarSigns) : text
  if (sources.length === 0) return withFormulas
  return splitOutsideCode(withFormulas, stretch => linkCitations(stretch, sources))
}

/** Applies a change to everything but code. */
export function splitOutsideCode(text: string, change: (stretch: string) => string): string {
  // The pattern's group keeps the code in the list, at the odd places.
  return text
    .split(CODE)
    .map((stretch, index) => (index % 2 === 0 ? change(stretch) : stretch))
    .join('')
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
