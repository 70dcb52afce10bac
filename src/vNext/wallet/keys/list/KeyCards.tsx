import { useCallback, useDeferredValue, useState } from 'react'
import { ApiKeyCard } from './ApiKeyCard'
import type { KeyListProps } from './ApiKeyTable'
import { toggled } from './selection'
import { useDrawnCount } from './useDrawnCount'

interface KeyCardsProps extends KeyListProps {
  readonly batchMode: boolean
  /** Another one shows the list from its beginning. */
  readonly filter: unknown
}

export function KeyCards({ batchMode, ...props }: KeyCardsProps) {
  const { selectedIds, onToggleSelect, groupsVisible, acting, actions } = props
  // Typing goes first.
  const keys = useDeferredValue(props.keys)
  const filter = useDeferredValue(props.filter)
  const [expandedIds, setExpandedIds] = useState<ReadonlySet<string>>(new Set())
  const toggleExpanded = useCallback((id: string) => setExpandedIds(ids => toggled(ids, [id])), [])
  const { count, end } = useDrawnCount<HTMLDivElement>(keys.length, filter)
  return (
    <div>
      <div className="qc-keycards">
        {keys.slice(0, count).map(apiKey => (
          <ApiKeyCard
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
        ))}
      </div>
      <div ref={end} />
    </div>
  )
}
