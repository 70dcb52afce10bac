/*
 * Defines what the list of models shows, once as table columns with minimum widths and once as the
 * parts of a card for phones. Both are built by functions, because the cells need the names of the
 * groups and the markup, which they hold in closures. The cells leave the drawing to components
 * that take the model of the row. The card has no price or context columns: it hands the same
 * names and markup to ModelFacts.
 */
import type { AdminModel } from '../../../core/api/types'
import { NO_VALUE } from '../../../shell/kit/format'
import { ACTIONS_COLUMN, type Column } from '../../../shell/kit/ui'
import { contextCellText } from '../rules/priceCells'
import {
  type GroupNames,
  GroupTags,
  ModelName,
  ModelState,
  ModelVendor,
  SupplyChips,
  SupplyNotes,
} from './ModelCells'
import { ModelFacts } from './ModelFacts'
import { InputPriceCell, OutputPriceCell } from './PriceCells'

/**
 * Only the table needs a width; the cards below use the plain Column.
 */
export interface ModelColumn extends Column<AdminModel> {
  /** In pixels. */
  readonly min: number
}

/** `markupMicros` is the multiplier of the price floor. */
export const modelColumns = (groupNames: GroupNames, markupMicros: number): readonly ModelColumn[] => [
  {
    id: 'model',
    label: '模型',
    min: 96,
    cell: model => (
      <>
        <ModelName model={model} />
        <div className="qc-admin-tags">
          <GroupTags model={model} groupNames={groupNames} />
        </div>
      </>
    ),
  },
  { id: 'vendor', label: '供应商', min: 64, cell: model => <ModelVendor model={model} /> },
  {
    id: 'input',
    label: '输入价 / 百万',
    min: 88,
    numeric: true,
    // The multiplier is fixed when the columns are built, so a new markup shows only after
    // modelColumns has been called again.
    cell: model => <InputPriceCell model={model} markupMicros={markupMicros} />,
  },
  {
    id: 'output',
    label: '输出价 / 百万',
    min: 88,
    numeric: true,
    cell: model => <OutputPriceCell model={model} markupMicros={markupMicros} />,
  },
  {
    id: 'context',
    label: '上下文',
    min: 60,
    numeric: true,
    // The table has a dash of its own.
    cell: model => (contextCellText(model) === NO_VALUE ? null : contextCellText(model)),
  },
  {
    id: 'status',
    label: '状态',
    min: 64,
    cell: model => (
      <>
        <ModelState model={model} />
        <div className="qc-admin-tags">
          <SupplyChips model={model} />
        </div>
        <SupplyNotes model={model} />
      </>
    ),
  },
  {
    id: 'priceVersion',
    label: '价格版本',
    min: 72,
    cell: ({ priceVersion }) => <span title={priceVersion}>{priceVersion}</span>,
  },
  { ...ACTIONS_COLUMN, min: 252 },
]

/** The same on a phone, where all figures stand in one list. */
export const modelCardColumns = (
  groupNames: GroupNames,
  markupMicros: number,
): readonly Column<AdminModel>[] => [
  {
    id: 'model',
    label: '模型',
    place: 'title',
    // Unlike the table, the title has no group tags; the names of the groups go to ModelFacts
    // further down.
    cell: model => <ModelName model={model} />,
    words: ({ displayName }) => displayName,
  },
  {
    id: 'vendor',
    label: '供应商',
    place: 'sub',
    cell: model => <ModelVendor model={model} />,
    // An upstream name equal to the id would say nothing new, so it yields no words: id "a" with
    // upstream "a" gives an empty text, with upstream "b" it gives "b".
    words: ({ id, upstreamModel }) => (upstreamModel === id ? '' : upstreamModel),
  },
  { id: 'status', label: '状态', place: 'state', cell: model => <ModelState model={model} /> },
  {
    id: 'facts',
    label: '价格版本',
    place: 'line',
    cell: model => <ModelFacts model={model} groupNames={groupNames} markupMicros={markupMicros} />,
  },
]
