/** A comment, a font by an address that may have semicolons, a condition, or what is no rule for parts. */
const NO_RULE = /\/\*[\s\S]*?\*\/|@import[^{}]*?["')]\s*;|@[^{};]*(?:;|\{(?:[^{}]*\{[^{}]*\})*[^{}]*\})/g
const RULE = /([^{}]+)\{([^{}]*)\}/g
const SELECTOR = /^[\p{L}\w\s.#*>-]+$/u
/** Few letters can mean many parts, and long ones keep the page busy. */
const MOST_LETTERS = 10_000
const MOST_WRITTEN_LETTERS = 300_000
/** Some browsers need long to find parts that are deeply nested, and the page waits. */
const MOST_MS = 500

/**
 * Writes the rules that a drawing brings along at the parts that they mean. In the page they would mean everything
 * else as well, and without them all is black. What comes out is as unclean as what came in.
 */
export function withStylesAtParts(drawing: string): string {
  if (!/<style[\s>]/i.test(drawing)) return drawing
  const { body } = new DOMParser().parseFromString(drawing, 'text/html')
  const sheets = Array.from(body.querySelectorAll('style'), ({ textContent }) => textContent).join('\n')
  if (sheets.length > MOST_LETTERS) return drawing

  const styles = new Map<Element, string>()
  const start = Date.now()
  let written = 0
  for (const { selector, style } of rulesOf(sheets)) {
    if (Date.now() - start > MOST_MS) return drawing
    for (const part of partsOf(body, selector)) {
      written += style.length
      if (written > MOST_WRITTEN_LETTERS) return drawing
      styles.set(part, (styles.get(part) ?? '') + style)
    }
  }
  for (const [part, style] of styles) {
    part.setAttribute('style', inSight(style + (part.getAttribute('style') ?? '')))
  }
  return body.innerHTML
}

/** What moves often begins out of sight, where it would stay: nothing moves here. */
const inSight = (style: string): string =>
  /animation/i.test(style)
    ? style.replace(
        /(?<![\w-])(?:opacity\s*:\s*0(?![.\d])|stroke-dashoffset\s*:[^;]*|transform\s*:\s*scale\w?\(0\))/gi,
        '',
      )
    : style

/** In the order in which they count: the last one wins. */
function rulesOf(sheets: string) {
  const rules = [...sheets.replace(NO_RULE, '').matchAll(RULE)].flatMap(([, selectors = '', style = '']) =>
    selectors.split(',').map(selector => ({ selector: selector.trim(), style: `${style.trim()};` })),
  )
  return rules.sort((a, b) => weightOf(a.selector) - weightOf(b.selector))
}

function partsOf(body: HTMLElement, selector: string): Iterable<Element> {
  if (selector === ':root') return body.querySelectorAll('svg')
  if (!SELECTOR.test(selector)) return []
  try {
    return body.querySelectorAll(selector)
  } catch {
    return []
  }
}

/** A name outweighs classes, a class outweighs kinds of parts. */
function weightOf(selector: string): number {
  const count = (pattern: RegExp) => selector.match(pattern)?.length ?? 0
  return 100 * count(/#/g) + 10 * count(/\./g) + count(/(?<![\w.#-])\w/g)
}
