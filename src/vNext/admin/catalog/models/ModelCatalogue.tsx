/*
 * Draws the models as a table or as cards, in groups that fold. useShelfGroups turns the models
 * into groups and knows which are closed; these become the row groups of DataTable, each with a
 * head and its rows. A closed group hands over no rows but the words of its models, so that a
 * search can still find them. When the browser finds one there, FoldedNames calls the same toggle
 * as the button in the head.
 */
import { ChevronDown } from 'lucide-react'
import { memo, useMemo } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import {
  Button,
  Card,
  DataTable,
  type RowAction,
  type RowGroup,
  Select,
  useNarrow,
} from '../../../shell/kit/ui'
import { wordsOf } from '../../../shell/kit/ui/table/wordsOf'
import { useResizableColumns } from '../../shared/resizableColumns'
import { FoldedNames } from './FoldedNames'
import type { GroupNames } from './ModelCells'
import { modelCardColumns, modelColumns } from './modelColumns'
import './models.css'
import { GROUP_MODES, type ShelfGroup } from './shelfGroups'
import { useShelfGroups } from './useShelfGroups'

const COLUMN_WIDTHS_KEY = 'qc.admin.models.colw.v1'
/** In pixels, with its tags and costs. */
const ROW_HEIGHT = 96

interface ModelCatalogueProps {
  readonly models: readonly AdminModel[]
  readonly groupNames: GroupNames
  /** The multiplier of the price floor. */
  readonly markupMicros: number
  /**
   * Called with a single model, so what is offered can depend on its state.
   */
  readonly actions: (model: AdminModel) => readonly RowAction[]
}

/** Every model on offer, in groups that open and close. */
export const ModelCatalogue = memo(function ModelCatalogue({
  models,
  groupNames,
  markupMicros,
  actions,
}: ModelCatalogueProps) {
  const { t } = useI18n()
  const { mode, groups, collapsed, toggle, ...shelf } = useShelfGroups(models)
  // Kept between draws, since the resizing and the row groups are built on these arrays.
  const columns = useMemo(() => modelColumns(groupNames, markupMicros), [groupNames, markupMicros])
  const cardColumns = useMemo(() => modelCardColumns(groupNames, markupMicros), [groupNames, markupMicros])
  const { colWidths, tableRef, tableWidth, resizerProps } = useResizableColumns(columns, COLUMN_WIDTHS_KEY)
  const isNarrow = useNarrow()
  // Without grouping the table gets the plain models, and the buttons that open or close
  // everything are left out.
  const isGrouped = mode !== 'none'

  const rowGroups = useMemo(
    () =>
      groups.map((group): RowGroup<AdminModel> => {
        // Closed groups are the ones listed, so a group whose key is new starts open here unless
        // the hook lists it.
        const isOpen = !collapsed.includes(group.key)
        // An open group needs no extra words, as its rows carry them. For a closed one the card
        // columns supply the words, one line per model, because they hold the facts of a model in
        // full.
        const names = isOpen ? '' : group.models.map(model => wordsOf(cardColumns, model)).join('\n')
        return {
          id: group.key,
          head: <GroupHead group={group} foldedNames={names} isOpen={isOpen} onToggle={toggle} />,
          words: names,
          rows: isOpen ? group.models : [],
        }
      }),
    [groups, collapsed, toggle, cardColumns],
  )

  return (
    <Card flush className="qc-admin-list qc-model-shelf" aria-label={t('模型目录')}>
      <div className="qc-toolbar">
        <Select
          caption={t('asu.groupBy')}
          aria-label={t('模型分组方式')}
          value={mode}
          options={GROUP_MODES.map(({ id, label }) => ({ value: id, label: t(label) }))}
          onChange={shelf.arrangeBy}
        />
        {isGrouped && (
          <>
            <Button small variant="text" onClick={shelf.expandAll}>
              {t('展开全部')}
            </Button>
            <Button small variant="text" onClick={shelf.collapseAll}>
              {t('折叠全部')}
            </Button>
          </>
        )}
      </div>
      <DataTable
        label={t(isNarrow ? '模型列表（卡片）' : '模型目录')}
        className="qc-models is-top"
        sticky
        rows={models}
        groups={isGrouped ? rowGroups : undefined}
        listKey={mode}
        idOf={model => model.id}
        columns={columns}
        cardColumns={cardColumns}
        rowHeight={ROW_HEIGHT}
        actions={actions}
        layout={{
          tableRef,
          widths: colWidths,
          width: tableWidth,
          // The table hands over a head by its id, while the resizer wants the column itself. An
          // id that is not among the columns gets no handle.
          headEnd: ({ id }) => {
            const column = columns.find(other => other.id === id)
            return column && <i {...resizerProps(column)} />
          },
        }}
      />
      <p className="qc-admin-note">
        {t(
          '价格调整只影响新请求；进行中请求按请求时的价格版本结算（服务端保证）。上游渠道绑定与倍率待渠道契约。',
        )}
      </p>
    </Card>
  )
})

interface GroupHeadProps {
  readonly group: ShelfGroup
  /**
   * Empty while the group is open.
   */
  readonly foldedNames: string
  readonly isOpen: boolean
  readonly onToggle: (key: string) => void
}

/**
 * The hidden names exist only while the group is closed, so the toggle they trigger can only open
 * it. With them drawn in an open group, a find would close it. A group of 5 with online 0 reads "5
 * 个 · 全部下线"; with online 2 it reads "5 个 · 2 上线".
 */
function GroupHead({ group, foldedNames, isOpen, onToggle }: GroupHeadProps) {
  const { t } = useI18n()
  const { key, label, models, online } = group
  const n = models.length
  return (
    <>
      <button type="button" className="qc-admin-fold" aria-expanded={isOpen} onClick={() => onToggle(key)}>
        <ChevronDown size={14} className="qc-icon qc-turn" />
        <b>{t(label)}</b>
        <span>{online > 0 ? t('{n} 个 · {m} 上线', { n, m: online }) : t('{n} 个 · 全部下线', { n })}</span>
      </button>
      {!isOpen && <FoldedNames names={foldedNames} onFound={() => onToggle(key)} />}
    </>
  )
}
