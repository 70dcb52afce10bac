export interface JsonPart {
  /** Where it begins. */
  readonly at: number
  readonly kind: 'name' | 'text' | 'value' | 'rest'
  readonly text: string
}

const PARTS =
  /(?<text>"(?:[^"\\]|\\.)*")(?=(?<colon>:)?)|(?<value>-?\d[\d.eE+-]*|true|false|null)|[^"\dtfn-]+/g

/** Text that `JSON.stringify` wrote, in the pieces that an eye tells apart. */
export function jsonParts(json: string): JsonPart[] {
  return Array.from(json.matchAll(PARTS), ({ 0: text, index: at, groups = {} }) => {
    if (groups.value) return { at, kind: 'value', text }
    if (groups.text) return { at, kind: groups.colon ? 'name' : 'text', text }
    return { at, kind: 'rest', text }
  })
}
