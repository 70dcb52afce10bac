import type { Element, Nodes, RootContent } from 'hast'
import type { List, ListItem, Table, TableRow } from 'mdast'
import { memo } from 'react'
import { ScrollArea } from '../../shell/kit/ui'
import { nodeToHtml, ownNumber, withNumber } from './toHtmlTree'
import { toReact } from './toReact'

// Items and rows one by one, so that a long list that grows draws only its end.

export function ListBlock({ list }: { list: List }) {
  const isLoose = list.spread || list.children.some(({ spread }) => spread)
  const items = list.children.map((item, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: items are only ever added at the end
    <Item key={index} item={item} number={ownNumber(list, index)} isLoose={isLoose} />
  ))
  const hasTasks = list.children.some(({ checked }) => typeof checked === 'boolean')
  const look = { dir: 'auto', className: hasTasks ? 'contains-task-list' : undefined }
  if (!list.ordered) return <ul {...look}>{items}</ul>
  return (
    <ol {...look} start={list.start === 1 ? undefined : (list.start ?? undefined)}>
      {items}
    </ol>
  )
}

interface ItemProps {
  readonly item: ListItem
  readonly number: string | undefined
  readonly isLoose: boolean
}

const Item = memo(function Item({ item, number, isLoose }: ItemProps) {
  return toReact(nodeToHtml(withNumber({ ...item, spread: isLoose }, number)))
})

export function TableBlock({ table }: { table: Table }) {
  const [heading, ...rows] = table.children
  return (
    <ScrollArea className="qc-md-table">
      <table>
        <thead>{heading && <Row row={heading} align={table.align} isHeading />}</thead>
        {rows.length > 0 && (
          <tbody>
            {rows.map((row, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: rows are only ever added at the end
              <Row key={index} row={row} align={table.align} />
            ))}
          </tbody>
        )}
      </table>
    </ScrollArea>
  )
}

interface RowProps {
  readonly row: TableRow
  readonly align: Table['align']
  readonly isHeading?: boolean
}

const Row = memo(function Row({ row, align, isHeading = false }: RowProps) {
  // A row gets its alignment from a table, and only the first row is the heading.
  const heading: TableRow = { type: 'tableRow', children: [] }
  const table = nodeToHtml({ type: 'table', align, children: isHeading ? [row] : [heading, row] })
  const section = childElements(table).at(-1)
  return toReact({ type: 'root', children: section ? childElements(section) : [] })
})

const childElements = (node: Nodes): Element[] =>
  'children' in node ? (node.children as RootContent[]).filter(child => child.type === 'element') : []
