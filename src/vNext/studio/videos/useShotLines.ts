import { useCallback, useState } from 'react'
import { useApi } from '../../core/contexts'
import { lastVisitOf } from '../shared/lastVisit'

/** What may be said over each shot, by the id of its task: kept for as long as the application is open. */
export function useShotLines(userId: string) {
  const visit = lastVisitOf(useApi(), userId)
  const [lines, setLines] = useState(visit.lines)
  const addLine = useCallback(
    (taskId: string, line: string) => {
      visit.lines = { ...visit.lines, [taskId]: line }
      setLines(visit.lines)
    },
    [visit],
  )
  return { lines, addLine }
}
