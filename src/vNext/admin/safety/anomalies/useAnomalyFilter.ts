import type { RequestSource } from '../../../core/api/types'
import { useKept } from '../../../shell/kit/data/useKept'

export type AnomalySource = RequestSource | ''

export const ANOMALY_SOURCE_OPTIONS = [
  { value: '', label: '全部来源' },
  { value: 'app', label: 'App' },
  { value: 'api', label: 'API' },
] as const satisfies readonly { value: AnomalySource; label: string }[]

interface AnomalyFilter {
  /** What stands in the search field. */
  readonly text: string
  /** What was last searched for. */
  readonly query: string
  readonly source: AnomalySource
}

const ALL: AnomalyFilter = { text: '', query: '', source: '' }

/** Which requests are listed, and how the staff changes that. */
export function useAnomalyFilter() {
  const [filter, setFilter] = useKept('filter', ALL)
  const change = (next: Partial<AnomalyFilter>) => setFilter(now => ({ ...now, ...next }))
  return {
    ...filter,
    setText: (text: string) => change({ text }),
    find: (text: string) => change({ query: text.trim() }),
    setSource: (source: AnomalySource) => change({ source }),
  }
}
