import { memo, useMemo, useState } from 'react'
import { AnswerContext, GrowingContext } from './AnswerContext'
import { type AnswerBlock, createAnswerReader } from './answer'
import { DiagramZoomOverlay } from './DiagramZoomOverlay'
import { tidyDollarSigns } from './formulas'
import { fenceInlineSvg } from './inlineSvg'
import { renderBlock } from './renderBlock'
import 'katex/dist/katex.min.css'
import './markdown.css'

export interface MarkdownProps {
  /** Already through `prepareMarkdown`. */
  readonly content: string
  /** Whether the answer is still being written. */
  readonly generating: boolean
}

export const Markdown = memo(function Markdown({ content, generating }: MarkdownProps) {
  const [readAnswer] = useState(createAnswerReader)
  const blocks = useMemo(() => readAnswer(tidyDollarSigns(fenceInlineSvg(content))), [readAnswer, content])
  const [zoomed, zoom] = useState<string | null>(null)
  const answer = useMemo(() => ({ generating, zoom }), [generating])

  return (
    <AnswerContext value={answer}>
      <div className="md-body qc-md">
        {blocks.map((block, index) => (
          <Block key={block.start} block={block} isGrowing={generating && index === blocks.length - 1} />
        ))}
      </div>
      {zoomed !== null && <DiagramZoomOverlay svg={zoomed} onClose={() => zoom(null)} />}
    </AnswerContext>
  )
})

interface BlockProps {
  readonly block: AnswerBlock
  readonly isGrowing: boolean
}

const Block = memo(function Block({ block, isGrowing }: BlockProps) {
  const content = useMemo(() => renderBlock(block), [block])
  return <GrowingContext value={isGrowing}>{content}</GrowingContext>
})
