import { useMemo, useState } from 'react'
import type { ApiKey, Model } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useKept } from '../../../shell/kit/data/useKept'
import { useElementWidth } from '../../../shell/kit/device/useElementWidth'
import { Button, StateBlock } from '../../../shell/kit/ui'
import { countApiKeysByStatus, filterApiKeys, isKeyFilterActive, NO_KEY_FILTER } from '../keyFilters'
import { ApiKeyTable } from './ApiKeyTable'
import { ApiKeyToolbar } from './ApiKeyToolbar'
import { KeyBatchBar } from './KeyBatchBar'
import { KeyCards } from './KeyCards'
import type { KeyActions } from './keyActions'
import './keyList.css'
import {
  effectiveKeyListView,
  hasRoomForTable,
  type KeyListView,
  loadKeyListView,
  saveKeyListView,
} from './keyListView'
import { useSelection } from './selection'

interface KeyListProps {
  /** All of them; at least one. */
  readonly keys: readonly ApiKey[]
  readonly groupsVisible: boolean
  readonly findModel: (modelId: string) => Model | undefined
  readonly acting: boolean
  readonly actions: KeyActions
  readonly onCopyMany: (keys: readonly ApiKey[]) => void
  readonly onDisableMany: (keys: readonly ApiKey[]) => void
  readonly onRemoveMany: (keys: readonly ApiKey[]) => void
}

export function KeyList(props: KeyListProps) {
  const { keys, groupsVisible, findModel, acting, actions } = props
  const { t } = useI18n()
  const [filter, setFilter] = useKept('filter', NO_KEY_FILTER)
  const found = useMemo(() => filterApiKeys(keys, filter), [keys, filter])
  const counts = useMemo(() => countApiKeysByStatus(keys), [keys])
  const selection = useSelection(found)
  const [batchMode, setBatchMode] = useState(false)
  const { ref, width } = useElementWidth<HTMLDivElement>()
  const [chosenView, setChosenView] = useState(loadKeyListView)
  const view = effectiveKeyListView(chosenView, width)

  const chooseView = (next: KeyListView) => {
    setChosenView(next)
    saveKeyListView(next)
  }
  const changeBatchMode = (on: boolean) => {
    setBatchMode(on)
    if (!on) selection.clear()
  }
  const selectedKeys = () => found.filter(({ id }) => selection.selected.has(id))
  const list = {
    keys: found,
    selectedIds: selection.selected,
    onToggleSelect: selection.toggle,
    ...{ groupsVisible, acting, actions },
  }
  return (
    <div ref={ref} className="qc-keylist">
      <ApiKeyToolbar
        filter={filter}
        onFilter={setFilter}
        counts={counts}
        batchMode={batchMode}
        onBatchMode={changeBatchMode}
        view={view}
        onView={hasRoomForTable(width) ? chooseView : undefined}
      />
      {found.length === 0 && isKeyFilterActive(filter) && (
        <StateBlock
          title={t('无匹配的 Key')}
          hint={t('换个关键词或状态试试')}
          action={
            <Button small variant="ghost" onClick={() => setFilter(NO_KEY_FILTER)}>
              {t('清除筛选')}
            </Button>
          }
        />
      )}
      {found.length > 0 && view === 'table' && (
        <ApiKeyTable {...list} onToggleSelectAll={selection.toggleAll} findModel={findModel} />
      )}
      {found.length > 0 && view === 'card' && <KeyCards {...list} batchMode={batchMode} filter={filter} />}
      {(batchMode || selection.selected.size > 0) && (
        <KeyBatchBar
          count={selection.selected.size}
          acting={acting}
          onCopy={() => props.onCopyMany(selectedKeys())}
          onDisable={() => props.onDisableMany(selectedKeys())}
          onRemove={() => props.onRemoveMany(selectedKeys())}
          onCancel={() => changeBatchMode(false)}
        />
      )}
    </div>
  )
}
