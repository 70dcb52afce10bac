import katex from 'katex'
import { memo, useMemo } from 'react'

interface FormulaProps {
  readonly tex: string
  readonly isDisplayed: boolean
}

/** A formula that does not parse shows its source: while an answer is written, its last one rarely does. */
export const Formula = memo(function Formula({ tex, isDisplayed }: FormulaProps) {
  const html = useMemo(() => drawFormula(tex, isDisplayed), [tex, isDisplayed])
  const className = isDisplayed ? 'qc-math' : undefined
  if (html === null) return <code className={className}>{tex}</code>
  // biome-ignore lint/security/noDangerouslySetInnerHtml: the library escapes all text, and links are off
  return <span className={className} dangerouslySetInnerHTML={{ __html: html }} />
})

function drawFormula(tex: string, displayMode: boolean): string | null {
  try {
    return katex.renderToString(tex, {
      displayMode,
      throwOnError: false,
      errorColor: 'currentColor',
      strict: 'ignore',
      // In em; without a limit one rule covers the page.
      maxSize: 40,
    })
  } catch {
    return null
  }
}
