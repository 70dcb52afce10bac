import { useCallback, useDeferredValue, useState } from 'react'
import { useWideLayout } from '../../../shell/routing/wideLayout'
import { RowLot } from '../../../shell/ui/table/RowLot'
import { KeyCard } from './KeyCard'
import type { KeyListProps } from './KeyTable'
import { lotsOf } from './lotsOf'
import { toggled } from './selection'

const CARD_HEIGHT = 250
/** A line of cards where two stand side by side. */
const LOT_SIZE = 2

export function KeyCards({ batchMode, ...props }: KeyListProps & { readonly batchMode: boolean }) {
  const { selectedIds, onToggleSelect, groupsVisible, acting, actions } = props
  const keys = useDeferredValue(props.keys)
  const isWide = useWideLayout()
  // Kept here: a card that scrolls out of sight is put away.
  const [expandedIds, setExpandedIds] = useState<ReadonlySet<string>>(new Set())
  const toggleExpanded = useCallback((id: string) => setExpandedIds(ids => toggled(ids, [id])), [])
  return (
    <div className="qc-keycards">
      {lotsOf(keys, LOT_SIZE).map((lot, index) => (
        <RowLot
          // biome-ignore lint/suspicious/noArrayIndexKey: a lot is its place in the list
          key={index}
          index={index}
          rowCount={lot.length}
          guessedRowHeight={isWide ? CARD_HEIGHT / 2 : CARD_HEIGHT}
          draw={() =>
            lot.map(apiKey => (
              <KeyCard
                key={apiKey.id}
                apiKey={apiKey}
                groupsVisible={groupsVisible}
                acting={acting}
                batchMode={batchMode}
                selected={selectedIds.has(apiKey.id)}
                onToggleSelect={onToggleSelect}
                expanded={expandedIds.has(apiKey.id)}
                onToggleExpanded={toggleExpanded}
                actions={actions}
              />
            ))
          }
        />
      ))}
    </div>
  )
}
