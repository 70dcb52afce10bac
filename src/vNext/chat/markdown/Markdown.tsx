import { memo, useMemo, useState } from 'react'
import { classes } from '../../shell/kit/ui'
import { AnswerContext, GrowingContext } from './AnswerContext'
import type { AnswerBlock } from './answer'
import { copyFormulas } from './copyFormulas'
import { DiagramZoomOverlay } from './DiagramZoomOverlay'
import { createPatientReader } from './patientReader'
import { renderBlock } from './renderBlock'
import { tidyAnswer } from './tidyAnswer'
import './markdown.css'

export interface MarkdownProps {
  /** Already through `prepareMarkdown`. */
  readonly content: string
  /** Whether the answer is still being written. */
  readonly generating: boolean
}

export const Markdown = memo(function Markdown({ content, generating }: MarkdownProps) {
  const [readAnswer] = useState(createPatientReader)
  const blocks = useMemo(
    () => readAnswer(tidyAnswer(content, generating), generating),
    [readAnswer, content, generating],
  )
  const [zoomed, zoom] = useState<string | null>(null)
  const [hasOutsidePictures, setHasOutsidePictures] = useState(false)
  const answer = useMemo(
    () => ({
      generating,
      zoom,
      hasOutsidePictures,
      showOutsidePictures: () => setHasOutsidePictures(true),
    }),
    [generating, hasOutsidePictures],
  )

  return (
    <AnswerContext value={answer}>
      <div className={classes('md-body qc-md', generating && 'is-growing')} onCopy={copyFormulas}>
        {inParts(blocks).map((part, index, parts) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: parts are only ever added at the end
          <Part key={index} blocks={part} isGrowing={generating && index === parts.length - 1} />
        ))}
      </div>
      {zoomed !== null && <DiagramZoomOverlay svg={zoomed} onClose={() => zoom(null)} />}
    </AnswerContext>
  )
})

const PART_SIZE = 16

/** A long answer in parts: a new word then has React and the browser look at the last one alone. */
function inParts(blocks: readonly AnswerBlock[]): readonly (readonly AnswerBlock[])[] {
  return Array.from({ length: Math.ceil(blocks.length / PART_SIZE) }, (_, index) =>
    blocks.slice(index * PART_SIZE, (index + 1) * PART_SIZE),
  )
}

interface PartProps {
  readonly blocks: readonly AnswerBlock[]
  readonly isGrowing: boolean
}

const Part = memo(function Part({ blocks, isGrowing }: PartProps) {
  return (
    <div className="qc-md-part">
      {blocks.map((block, index) => (
        <Block key={block.start} block={block} isGrowing={isGrowing && index === blocks.length - 1} />
      ))}
    </div>
  )
}, isSamePart)

function isSamePart(before: PartProps, { blocks, isGrowing }: PartProps): boolean {
  return (
    isGrowing === before.isGrowing &&
    blocks.length === before.blocks.length &&
    blocks.every((block, index) => block === before.blocks[index])
  )
}

interface BlockProps {
  readonly block: AnswerBlock
  readonly isGrowing: boolean
}

const Block = memo(function Block({ block, isGrowing }: BlockProps) {
  const content = useMemo(() => renderBlock(block), [block])
  return <GrowingContext value={isGrowing}>{content}</GrowingContext>
})
