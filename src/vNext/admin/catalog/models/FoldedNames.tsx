import { useCallback } from 'react'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { unseen } from '../../../shell/kit/ui/table/rowWords'

interface FoldedNamesProps {
  readonly names: string
  readonly onFound: () => void
}

/** What a folded group holds, for the browser's own search alone: when that finds a name, the group opens. */
export function FoldedNames({ names, onFound }: FoldedNamesProps) {
  const latest = useLatest(onFound)
  const write = useCallback(
    (place: Element | null) => {
      const words = unseen(names)
      words.addEventListener('beforematch', () => latest.current())
      place?.replaceChildren(words)
    },
    [names, latest],
  )
  return <div ref={write} className="qc-row-words qc-folded-names" />
}
