import { memo, useEffect, useState } from 'react'
import { LazyPart, lazyPart } from '../shell/ui/LazyPart'
import type { MarkdownProps } from './markdown/Markdown'
import { MarkdownErrorBoundary } from './markdown/MarkdownErrorBoundary'
import { PlainAnswer } from './markdown/PlainAnswer'
import { formulaRenderer, highlighter } from './markdown/tools'

export { markdownToPlainText } from './markdown/plainText'
export { prepareMarkdown } from './markdown/prepareMarkdown'

const Markdown = lazyPart(() => import('./markdown/Markdown'), 'Markdown')

/** Fetches the renderer; worth doing while the first answer is on its way. */
export const loadMarkdown = Markdown.preload

/** An answer as formatted text; plain text while the renderer loads and wherever it fails. */
export const LazyMarkdown = memo(function LazyMarkdown({ content, generating }: MarkdownProps) {
  const [opening] = useState(content)
  useEffect(() => fetchTools(opening), [opening])
  return (
    <MarkdownErrorBoundary content={content}>
      <LazyPart
        source={Markdown}
        fallback={<PlainAnswer content={content} />}
        content={content}
        generating={generating}
      />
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
