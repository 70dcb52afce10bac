import type { Definition, FootnoteDefinition, Nodes, RootContent } from 'mdast'
import { type Extension, fromMarkdown } from 'mdast-util-from-markdown'
import { gfmFromMarkdown } from 'mdast-util-gfm'
import { type InlineMath, mathFromMarkdown } from 'mdast-util-math'
import { setextUnderline } from 'micromark-core-commonmark'
import { gfm } from 'micromark-extension-gfm'
import { math } from 'micromark-extension-math'
import { type Construct, emphasisWithoutSpaces, strikeWithoutSpaces } from './emphasis'
import { ownCopy } from './ownCopy'

type SyntaxExtension = ReturnType<typeof gfm>

const EXCLAMATION_MARK = 33
const EQUALS_SIGN = 61
const BRACKET = 91
const TILDE = 126

// A single tilde is a range in Chinese ("3~5 天"), not a deletion.
const GITHUB = gfm({ singleTilde: false })
const STRIKES = [GITHUB.text?.[TILDE] ?? []].flat().map(strikeWithoutSpaces)
// Dashes below a text are a rule, as writers in a hurry mean them; only equals signs make a heading of it.
const UNDERLINES = {
  disable: { null: ['setextUnderline'] },
  flow: { [EQUALS_SIGN]: { ...setextUnderline, name: 'equalsUnderline' } },
}
const SYNTAX = [GITHUB, math(), emphasisWithoutSpaces, { text: { [TILDE]: STRIKES } }, UNDERLINES]
declare module 'mdast' {
  interface ListItemData {
    /** As it was written. */
    number?: number
  }
}
const NUMBERS: Extension = {
  exit: {
    listItemValue(token) {
      const item = this.stack.at(-1)
      if (item?.type === 'listItem') item.data = { number: Number(this.sliceSerialize(token)) }
    },
  },
}
const TREE = [gfmFromMarkdown(), mathFromMarkdown(), NUMBERS]

export type Target = Definition | FootnoteDefinition

/** Parses a text whose references may point to targets that stand elsewhere in the answer. */
export function parseMarkdown(text: string, targets: Iterable<Target> = []): RootContent[] {
  const known = [...targets]
  const source = ownCopy(text)
  const extensions = known.length > 0 ? [...SYNTAX, knownTargets(known)] : SYNTAX
  const { children } = fromMarkdown(source, { extensions, mdastExtensions: TREE })
  if (text.includes('$$')) for (const child of children) visitNodes(child, node => markDisplayed(node, text))
  return children
}

/** "$$x$$" within a line is a displayed formula too. */
function markDisplayed(node: Nodes, text: string): boolean {
  if (node.type === 'inlineMath' && text.startsWith('$$', node.position?.start.offset)) {
    node.data = { ...node.data, hProperties: { className: ['language-math', 'math-display'] } }
  }
  return true
}

export const isDisplayed = ({ data }: InlineMath): boolean =>
  [data?.hProperties?.className].flat().includes('math-display')

/** Walks a tree from top to bottom; the visitor says whether to go into a node. */
export function visitNodes(node: Nodes, visitor: (node: Nodes) => boolean): void {
  if (!visitor(node) || !('children' in node)) return
  for (const child of node.children) visitNodes(child, visitor)
}

/** The name under which the parser keeps a target: footnotes and links do not mix. */
export const targetName = ({ type, identifier }: { type: string; identifier: string }): string =>
  (type.startsWith('footnote') ? '^' : '') + identifier.toUpperCase()

/** Matches nothing; tells the parser, at the first bracket or image, which targets exist elsewhere. */
function knownTargets(targets: readonly Target[]): SyntaxExtension {
  let isTold = false
  const messenger: Construct = {
    name: 'knownTargets',
    tokenize(_effects, _ok, nok) {
      if (!isTold) {
        isTold = true
        this.parser.gfmFootnotes ??= []
        for (const { type, identifier } of targets) {
          const names = type === 'definition' ? this.parser.defined : this.parser.gfmFootnotes
          names.push(identifier.toUpperCase())
        }
      }
      return nok
    },
  }
  return { text: { [BRACKET]: messenger, [EXCLAMATION_MARK]: messenger } }
}
