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
  // Arabic and Hebrew lists have their marks on the right.
  ul: list => <ul dir="auto" {...list} />,
  ol: list => <ol dir="auto" {...list} />,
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

/** In Chinese characters, which are about as wide as two Latin letters. */
function widthOf(text: string): number {
  // The source of a formula is longer than what it shows.
  const shown = text.replace(/\\[a-z]+/gi, '+').replace(/[{}]/g, '')
  return shown.length - (shown.match(/[\0-\u2e7f]/g)?.length ?? 0) / 2
}

const SHORT_CELL = 5
const SHORT_FIGURE = 12

/** Columns shrink to fit the page; names and figures stay whole, and other words take some three lines. */
function TableCell({ children, style, ...cell }: ComponentProps<'td'>) {
  const width = widthOf(nodeText(children))
  const isWhole = width <= (style?.textAlign === 'right' ? SHORT_FIGURE : SHORT_CELL)
  const minWidth = `${Math.min(14, Math.max(7, Math.ceil(width / 3) + 2))}em`
  return (
    <td
      {...cell}
      className={isWhole ? 'is-whole' : undefined}
      style={isWhole ? style : { ...style, minWidth }}
    >
      {children}
    </td>
  )
}
