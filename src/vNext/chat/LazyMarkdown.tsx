import { lazy, memo, Suspense, useEffect, useState } from 'react'
import type { MarkdownProps } from './markdown/Markdown'
import { MarkdownErrorBoundary } from './markdown/MarkdownErrorBoundary'
import { PlainAnswer } from './markdown/PlainAnswer'
import { formulaRenderer, highlighter } from './markdown/tools'

export { markdownToPlainText } from './markdown/plainText'
export { prepareMarkdown } from './markdown/prepareMarkdown'

/** The renderer; worth fetching while the first answer is on its way. */
export const loadMarkdown = () => import('./markdown/Markdown')

const createRenderer = () => lazy(async () => ({ default: (await loadMarkdown()).Markdown }))
let renderer = createRenderer()

// A failed load is remembered by the component that asked; answers that come later ask anew.
const forgetFailedRenderer = () => {
  renderer = createRenderer()
}

/** An answer as formatted text; plain text while the renderer loads and wherever it fails. */
export const LazyMarkdown = memo(function LazyMarkdown({ content, generating }: MarkdownProps) {
  const [Markdown] = useState(() => renderer)
  const [opening] = useState(content)
  useEffect(() => fetchTools(opening), [opening])
  return (
    <MarkdownErrorBoundary content={content} onFailure={forgetFailedRenderer}>
      <Suspense fallback={<PlainAnswer content={content} />}>
        <Markdown content={content} generating={generating} />
      </Suspense>
    </MarkdownErrorBoundary>
  )
})

/** What a text plainly needs travels beside the renderer, so that its first picture is complete. */
function fetchTools(content: string): void {
  const ignore = () => {
    // The formula or the code shows its source and asks again.
  }
  if (/\$|\\[([]/.test(content)) formulaRenderer.load().catch(ignore)
  if (content.includes('```')) highlighter.load().catch(ignore)
}
