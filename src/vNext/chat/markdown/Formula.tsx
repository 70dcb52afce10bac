import type katexLibrary from 'katex'
import { memo, useMemo } from 'react'
import { formulaRenderer } from './tools'

interface FormulaProps {
  readonly tex: string
  readonly isDisplayed: boolean
}

/** A formula that does not parse shows its source: while an answer is written, its last one rarely does. */
export const Formula = memo(function Formula({ tex, isDisplayed }: FormulaProps) {
  const katex = formulaRenderer.useTool()
  const html = useMemo(() => katex && drawFormula(katex, tex, isDisplayed), [katex, tex, isDisplayed])
  const className = isDisplayed ? 'qc-math' : undefined
  if (!katex) return <code className={`${className ?? ''} is-awaited`}>{tex}</code>
  if (html === null) return <code className={className}>{tex}</code>
  // biome-ignore lint/security/noDangerouslySetInnerHtml: the library escapes all text, and links are off
  return <span className={className} dangerouslySetInnerHTML={{ __html: html }} />
})

/** A few letters can define commands that write themselves for ever. What writers define is the height of lines. */
const DEFINITION =
  /\\(?:[egx]?def|(?:future)?let|(?:re)?newcommand|providecommand)(?![a-z]|\\arraystretch\{[\d.]{1,5}\})/i

function drawFormula(katex: typeof katexLibrary, tex: string, displayMode: boolean): string | null {
  if (DEFINITION.test(tex)) return null
  try {
    return katex.renderToString(tex, {
      displayMode,
      throwOnError: false,
      errorColor: 'currentColor',
      strict: 'ignore',
      // In em; without a limit one rule covers the page.
      maxSize: 15,
      // A label names the formula for references, and shows nowhere.
      macros: { '\\label': '\\@firstoftwo{}' },
    })
  } catch {
    return null
  }
}
