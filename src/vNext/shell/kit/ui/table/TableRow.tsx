import { memo } from 'react'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { classes } from '../classes'
import { ACTIONS_COLUMN, isNothing } from './columns'
import { RowActions } from './RowActions'
import type { RowProps } from './rowTools'

interface TableRowProps<Row> extends RowProps<Row> {
  /** Its place among all rows, where not all of them exist. */
  readonly rowIndex: number | undefined
  /** More about it stands below. */
  readonly isUnfolded: boolean
}

function TableRowView<Row>({ id, row, columns, tools, rowIndex, isUnfolded }: TableRowProps<Row>) {
  const { t } = useI18n()
  return (
    <tr data-row={id} aria-rowindex={rowIndex} className={isUnfolded ? 'is-unfolded' : undefined}>
      {columns.map(({ id: columnId, label, cell, numeric, wrap, place }) => {
        if (columnId === ACTIONS_COLUMN.id) {
          return (
            <td key={columnId} className="qc-row-acts">
              <RowActions
                actions={tools.actionsOf(row)}
                inCard={false}
                onSelect={index => tools.select(row, index)}
              />
            </td>
          )
        }
        const content = cell(row)
        return (
          <td
            key={columnId}
            className={
              classes(numeric && 'is-num', wrap && 'is-wrap', FOLD_CLASSES[place ?? 'fact']) || undefined
            }
            data-label={numeric && (place ?? 'fact') === 'fact' ? t(label) : undefined}
          >
            {isNothing(content) ? <span className="qc-dim">—</span> : content}
          </td>
        )
      })}
    </tr>
  )
}

const FOLD_CLASSES = {
  title: 'is-title',
  state: 'is-sum',
  sub: '',
  line: '',
  fact: '',
  none: 'qc-hide-mobile',
} as const

// `memo` forgets that a component is generic.
export const TableRow = memo(TableRowView) as typeof TableRowView
