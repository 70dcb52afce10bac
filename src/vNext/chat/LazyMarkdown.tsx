import { memo, useEffect, useState } from 'react'
import { cutText } from '../core/cutText'
import { useI18n } from '../core/i18n/LanguageProvider'
import { LazyPart, lazyPart } from '../shell/kit/ui/LazyPart'
import type { MarkdownProps } from './markdown/Markdown'
import { MarkdownErrorBoundary } from './markdown/MarkdownErrorBoundary'
import { PlainAnswer } from './markdown/PlainAnswer'
import { formulaRenderer, highlighter } from './markdown/tools'

export { markdownToPlainText } from './markdown/plainText'
export { prepareMarkdown } from './markdown/prepareMarkdown'

const Markdown = lazyPart(() => import('./markdown/Markdown'), 'Markdown')

/** Fetches the renderer; worth doing while the first answer is on its way. */
export const loadMarkdown = Markdown.preload

/** No model writes as much; a page that had to show it would stand still. */
const LONGEST_ANSWER = 1_000_000

/** An answer as formatted text; plain text while the renderer loads and wherever it fails. */
export const LazyMarkdown = memo(function LazyMarkdown({ content: whole, generating }: MarkdownProps) {
  const { t } = useI18n()
  const content = cutText(whole, LONGEST_ANSWER)
  const [opening] = useState(content)
  useEffect(() => fetchTools(opening), [opening])
  return (
    <>
      <MarkdownErrorBoundary content={content}>
        <LazyPart
          source={Markdown}
          fallback={<PlainAnswer content={content} />}
          content={content}
          generating={generating}
        />
      </MarkdownErrorBoundary>
      {content !== whole && <p className="qc-hint">{t('回答过长，这里只显示开头部分')}</p>}
    </>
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
