import { lazy, memo, Suspense, useState } from 'react'
import type { MarkdownProps } from './markdown/Markdown'
import { MarkdownErrorBoundary } from './markdown/MarkdownErrorBoundary'
import { PlainAnswer } from './markdown/PlainAnswer'

export { markdownToPlainText } from './markdown/plainText'
export { prepareMarkdown } from './markdown/prepareMarkdown'

/** The renderer with formulas and highlighting; worth fetching while the first answer is on its way. */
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
  return (
    <MarkdownErrorBoundary content={content} onFailure={forgetFailedRenderer}>
      <Suspense fallback={<PlainAnswer content={content} />}>
        <Markdown content={content} generating={generating} />
      </Suspense>
    </MarkdownErrorBoundary>
  )
})
