import type { ElementContent, Nodes as HtmlNodes, Root } from 'hast'
import type { Html, List, ListItem, Nodes, Parents, RootContent } from 'mdast'
import { defaultHandlers, type State, toHast } from 'mdast-util-to-hast'
import { translate } from '../../core/i18n/translate'
import type { AnswerBlock } from './answer'
import { lineBreak, RUNNING_TEXT } from './runningText'

const LINE_BREAK = /^<br\s*\/?>$/i

/** Tells the converter what was counted before a block. */
interface NamedFootnotes {
  readonly type: 'namedFootnotes'
  readonly names: readonly string[]
}

/** The number of an item that skips some: "2. B", "5. D". All others count on from the one before. */
export function ownNumber({ children }: List, index: number): string | undefined {
  const number = children[index]?.data?.number
  const before = children[index - 1]?.data?.number
  const isCounted = before === undefined || number === before || number === before + 1
  return isCounted ? undefined : String(number)
}

export const withNumber = (item: ListItem, value: string | undefined): ListItem => ({
  ...item,
  data: { hProperties: { value } },
})

const HANDLERS = {
  ...RUNNING_TEXT,
  list: (state: State, list: List) => {
    const children = list.children.map((item, index) => withNumber(item, ownNumber(list, index)))
    return defaultHandlers.list(state, { ...list, children })
  },
  html: (_: State, { value }: Html, parent: Parents | undefined): ElementContent => {
    // Tables have no other way to break a line; all other HTML is shown as it was written, prices included.
    if (LINE_BREAK.test(value)) return lineBreak()
    const text = { type: 'text', value: value.replaceAll('\\$', '$') } as const
    if (parent?.type !== 'root') return text
    return { type: 'element', tagName: 'p', properties: { className: ['qc-md-source'] }, children: [text] }
  },
  namedFootnotes: ({ footnoteCounts, footnoteOrder }: State, { names }: NamedFootnotes) => {
    for (const name of names) {
      if (!footnoteCounts.has(name)) footnoteOrder.push(name)
      footnoteCounts.set(name, (footnoteCounts.get(name) ?? 0) + 1)
    }
    return undefined
  },
}

/** A node without links to other blocks as HTML. */
export const nodeToHtml = (node: Nodes): HtmlNodes => toHast(node, { handlers: HANDLERS })

/** One block as HTML, as it would come out within the whole answer. */
export function toHtmlTree({ kind, nodes, links, notesBefore }: AnswerBlock): Root {
  const counted = { type: 'namedFootnotes', names: notesBefore } as unknown as RootContent
  const targets = kind === 'text' ? links.filter(({ type }) => type === 'definition') : links
  const tree = toHast(
    { type: 'root', children: [...targets, counted, ...nodes] },
    {
      handlers: HANDLERS,
      footnoteLabel: translate('脚注'),
      footnoteBackLabel: translate('回到正文'),
    },
  )
  const children = 'children' in tree ? tree.children : []
  return {
    type: 'root',
    children: children.filter(child => {
      if (child.type !== 'element') return child.type === 'text' && child.value.trim() !== ''
      return (child.properties.dataFootnotes !== undefined) === (kind === 'footnotes')
    }),
  }
}
