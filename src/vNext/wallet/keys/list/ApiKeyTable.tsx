import { useCallback, useDeferredValue, useMemo, useRef } from 'react'
import type { ApiKey, Model } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Checkbox, ScrollArea } from '../../../shell/kit/ui'
import { FIRST_LOTS, LOT_SIZE, LotContents } from '../../../shell/kit/ui/table/RowLot'
import { SearchedRows, useRowWords } from '../../../shell/kit/ui/table/RowSpace'
import { Stretches } from '../../../shell/kit/ui/table/Stretches'
import { useSteadyColumns } from '../../../shell/kit/ui/table/useSteadyColumns'
import { KeyRow } from './KeyRow'
import type { KeyActions } from './keyActions'
import './keyTable.css'

const ROW_HEIGHT = 62
/** Said in full to whoever asks: the column is as narrow as its icons. */
const IMPORT_HEADING = '一键导入 CC Switch'

export interface KeyListProps {
  /** Those that pass the filter. */
  readonly keys: readonly ApiKey[]
  readonly selectedIds: ReadonlySet<string>
  readonly onToggleSelect: (keyId: string) => void
  readonly groupsVisible: boolean
  /** Something is being changed: nothing else may start. */
  readonly acting: boolean
  /** The same object at every drawing, like the functions: else every key is drawn again. */
  readonly actions: KeyActions
}

interface ApiKeyTableProps extends KeyListProps {
  readonly onToggleSelectAll: (keyIds: readonly string[]) => void
  readonly findModel: (modelId: string) => Model | undefined
}

const lotsOf = (keys: readonly ApiKey[]) =>
  Array.from({ length: Math.ceil(keys.length / LOT_SIZE) }, (_, index) => ({
    index,
    lot: keys.slice(index * LOT_SIZE, (index + 1) * LOT_SIZE),
  }))

const NO_KEYS: readonly ApiKey[] = []

export function ApiKeyTable(props: ApiKeyTableProps) {
  const { selectedIds, onToggleSelect, onToggleSelectAll, groupsVisible, acting, actions, findModel } = props
  const { t } = useI18n()
  const table = useRef<HTMLTableElement>(null)
  // A new filter may change every row in sight; typing it goes first.
  const keys = useDeferredValue(props.keys)
  const lots = useMemo(() => lotsOf(keys), [keys])
  useSteadyColumns(table, lots.length > FIRST_LOTS)
  const words = useRowWords(
    useCallback(index => lots[index]?.lot.map(({ name }) => name).join('\n') ?? '', [lots]),
  )

  const headings = [
    '名称',
    '状态',
    '密钥',
    ...(actions.importToTool ? [IMPORT_HEADING] : []),
    'acc.keyQuotaCol',
    ...(groupsVisible ? ['分组'] : []),
    ...['模型', 'IP', '最后使用', '过期时间', '操作'],
  ]
  const rowOf = (apiKey: ApiKey, place: number, rowIndex: number) => (
    <KeyRow
      // Another filter then writes into the rows that are there, which costs a fraction of new ones.
      key={place}
      apiKey={apiKey}
      rowIndex={rowIndex}
      selected={selectedIds.has(apiKey.id)}
      onToggleSelect={onToggleSelect}
      groupsVisible={groupsVisible}
      acting={acting}
      actions={actions}
      findModel={findModel}
    />
  )
  return (
    <section className="qc-card is-flush qc-keytable" aria-label={t('API Key 列表')}>
      <ScrollArea sticky>
        <table ref={table} className="qc-table is-keys" aria-rowcount={keys.length + 1}>
          <thead>
            <tr>
              <th>
                <Checkbox
                  aria-label={t('全选')}
                  checked={keys.length > 0 && keys.every(({ id }) => selectedIds.has(id))}
                  onChange={() => onToggleSelectAll(keys.map(({ id }) => id))}
                >
                  {null}
                </Checkbox>
              </th>
              {headings.map(heading =>
                heading === IMPORT_HEADING ? (
                  <th key={heading} aria-label={t(heading)} title={t(heading)}>
                    CC
                    <br />
                    Switch
                  </th>
                ) : (
                  <th key={heading}>{t(heading)}</th>
                ),
              )}
            </tr>
          </thead>
          <SearchedRows value={words}>
            <LotContents
              value={index => {
                const { lot } = lots[index] ?? { lot: NO_KEYS }
                return {
                  rows: lot,
                  draw: () => lot.map((apiKey, place) => rowOf(apiKey, place, index * LOT_SIZE + place + 2)),
                }
              }}
            >
              <Stretches lots={lots} guessedRowHeight={ROW_HEIGHT} inTable />
            </LotContents>
          </SearchedRows>
        </table>
      </ScrollArea>
    </section>
  )
}
