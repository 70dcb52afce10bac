import type { AdminModel } from '../../../core/api/types'
import { NO_VALUE } from '../../../shell/format'
import { ACTIONS_COLUMN, type Column } from '../../../shell/ui'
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

export interface ModelColumn extends Column<AdminModel> {
  /** In pixels. */
  readonly min: number
}

/** A phone shows the figures of a model as one list, drawn by the first column that holds any. */
export const modelColumns = (groupNames: GroupNames, markupMicros: number): readonly ModelColumn[] => [
  {
    id: 'model',
    label: '模型',
    min: 96,
    place: 'title',
    cell: model => (
      <>
        <ModelName model={model} />
        <div className="qc-admin-tags">
          <GroupTags model={model} groupNames={groupNames} />
        </div>
      </>
    ),
    inCard: model => <ModelName model={model} />,
  },
  {
    id: 'vendor',
    label: '供应商',
    min: 64,
    place: 'sub',
    cell: model => <ModelVendor model={model} />,
  },
  {
    id: 'input',
    label: '输入价 / 百万',
    min: 88,
    numeric: true,
    place: 'line',
    cell: model => <InputPriceCell model={model} markupMicros={markupMicros} />,
    inCard: model => <ModelFacts model={model} groupNames={groupNames} markupMicros={markupMicros} />,
  },
  {
    id: 'output',
    label: '输出价 / 百万',
    min: 88,
    numeric: true,
    place: 'none',
    cell: model => <OutputPriceCell model={model} markupMicros={markupMicros} />,
  },
  {
    id: 'context',
    label: '上下文',
    min: 60,
    numeric: true,
    place: 'none',
    cell: model => withoutDash(contextCellText(model)),
  },
  {
    id: 'status',
    label: '状态',
    min: 64,
    place: 'state',
    cell: model => (
      <>
        <ModelState model={model} />
        <div className="qc-admin-tags">
          <SupplyChips model={model} />
        </div>
        <SupplyNotes model={model} />
      </>
    ),
    inCard: model => <ModelState model={model} />,
  },
  {
    id: 'priceVersion',
    label: '价格版本',
    min: 72,
    place: 'none',
    cell: ({ priceVersion }) => <span title={priceVersion}>{priceVersion}</span>,
  },
  { ...ACTIONS_COLUMN, min: 252 },
]

/** The table has a dash of its own. */
export const withoutDash = (text: string): string | null => (text === NO_VALUE ? null : text)
