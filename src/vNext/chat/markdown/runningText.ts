import type { Element, ElementContent } from 'hast'
import type { Nodes, Parents, Text } from 'mdast'
import type { InlineMath } from 'mdast-util-math'
import type { State } from 'mdast-util-to-hast'
import { isDisplayed } from './syntax'

/** Wider blanks than these begin a Chinese paragraph. */
const SOFT_BREAK = /[ \t\r]*\n[ \t]*/
const CLOSING_MARKS = /^[，。．、；：！？）》」』】”’,.;:!?)-]+/

export const lineBreak = (): Element => ({ type: 'element', tagName: 'br', properties: {}, children: [] })

/** How words and the formulas among them become HTML. */
export const RUNNING_TEXT = {
  // In a chat a new line means a new line: verses, addresses, lists without marks.
  text: (_: State, node: Text, parent: Parents | undefined): ElementContent[] => {
    const before = siblingOf(node, parent, -1)
    const taken = before?.type === 'inlineMath' ? marksAfter(before, node) : ''
    const [first = '', ...lines] = node.value.slice(taken.length).split(SOFT_BREAK)
    // A displayed formula has ended its line already.
    const isAtLineStart = first === '' && before?.type === 'inlineMath' && isDisplayed(before)
    const rest = lines.flatMap((value): ElementContent[] => [lineBreak(), { type: 'text', value }])
    return [{ type: 'text', value: first }, ...rest.slice(isAtLineStart ? 1 : 0)]
  },

  // After a formula browsers break the line even before a comma, so the two are held together.
  inlineMath: (_: State, node: InlineMath, parent: Parents | undefined): ElementContent => {
    const formula: Element = {
      type: 'element',
      tagName: 'code',
      properties: { ...node.data?.hProperties },
      children: [{ type: 'text', value: node.value }],
    }
    const marks = marksAfter(node, siblingOf(node, parent, 1))
    if (!marks) return formula
    const children: ElementContent[] = [formula, { type: 'text', value: marks }]
    return { type: 'element', tagName: 'span', properties: { className: ['qc-md-held'] }, children }
  },
}

function siblingOf(node: Nodes, parent: Parents | undefined, step: 1 | -1): Nodes | undefined {
  const siblings: readonly Nodes[] = parent?.children ?? []
  return siblings[siblings.indexOf(node) + step]
}

function marksAfter(formula: InlineMath, next: Nodes | undefined): string {
  if (next?.type !== 'text' || isDisplayed(formula)) return ''
  return CLOSING_MARKS.exec(next.value)?.[0] ?? ''
}
