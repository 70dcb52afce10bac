import type { ReactNode } from 'react'
import type { AnswerBlock } from './answer'
import { ListBlock, TableBlock } from './Rows'
import { toHtmlTree } from './toHtmlTree'
import { toReact } from './toReact'

export function renderBlock(block: AnswerBlock): ReactNode {
  const [node, ...others] = block.nodes
  // With links to other blocks it takes the whole block to number and resolve them.
  if (block.kind === 'text' && others.length === 0 && block.links.length === 0) {
    if (node?.type === 'list') return <ListBlock list={node} />
    if (node?.type === 'table') return <TableBlock table={node} />
  }
  return toReact(toHtmlTree(block))
}
