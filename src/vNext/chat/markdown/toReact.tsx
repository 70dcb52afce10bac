import type { Nodes } from 'hast'
import { type Components, toJsxRuntime } from 'hast-util-to-jsx-runtime'
import { type ComponentProps, Fragment, type ReactNode, use } from 'react'
import { jsx, jsxs } from 'react/jsx-runtime'
import { ScrollArea } from '../../shell/kit/ui'
import { AnswerContext } from './AnswerContext'
import { AnswerImage } from './AnswerImage'
import { AnswerLink } from './addresses'
import { CodeBlock } from './CodeBlock'
import { Formula } from './Formula'
import { classNamesOf, nodeText } from './nodeText'

const COMPONENTS: Partial<Components> = {
  a: AnswerLink,
  img: AnswerImage,
  code: InlineCode,
  em: Emphasis,
  pre: Preformatted,
  table: ScrollingTable,
  td: TableCell,
}

/** Elements for the page, with the answer's own components for code, formulas, links and images. */
export function toReact(tree: Nodes): ReactNode {
  return toJsxRuntime(tree, { Fragment, jsx, jsxs, components: COMPONENTS })
}

function InlineCode({ className, children }: ComponentProps<'code'>) {
  if (!isFormula(className)) return <code>{children}</code>
  return <Formula tex={nodeText(children)} isDisplayed={className?.includes('math-display') ?? false} />
}

function Emphasis({ children }: ComponentProps<'em'>) {
  return <em className={/\p{Script=Han}/u.test(nodeText(children)) ? 'is-dotted' : undefined}>{children}</em>
}

function Preformatted({ className, children }: ComponentProps<'pre'>) {
  const { generating, zoom } = use(AnswerContext)
  if (isFormula(classNamesOf(children))) return <Formula tex={nodeText(children)} isDisplayed />
  return (
    <CodeBlock className={className} generating={generating} onZoom={zoom}>
      {children}
    </CodeBlock>
  )
}

const isFormula = (className: string | undefined): boolean => /\blanguage-math\b/.test(className ?? '')

function ScrollingTable({ children }: ComponentProps<'table'>) {
  return (
    <ScrollArea className="qc-md-table">
      <table>{children}</table>
    </ScrollArea>
  )
}

const LONG_CELL = 24
const SHORT_CELL = 5

/** Columns shrink to fit the page; names stay whole, and a column of sentences must not shrink to a ribbon. */
function TableCell({ children, ...cell }: ComponentProps<'td'>) {
  const { length } = nodeText(children)
  const size = length > LONG_CELL ? 'is-long' : length <= SHORT_CELL ? 'is-short' : undefined
  return (
    <td {...cell} className={size}>
      {children}
    </td>
  )
}
