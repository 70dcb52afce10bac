import { useCallback, useEffect, useState } from 'react'
import { tabStorage } from '../../core/storage/safe'
import { readRecord } from '../shared/submissionKey'

type Lines = Readonly<Record<string, string>>

const MAX_LINES = 100
const linesKey = (userId: string) => `qc.vnext.videos.lines.${userId}`

/** What may be said over each shot, by the id of its task. Filming takes minutes, and nobody waits on the page. */
export function useShotLines(userId: string) {
  const [lines, setLines] = useState<Lines>(() => onlyTexts(readRecord(linesKey(userId))))
  useEffect(() => {
    tabStorage.setJson(linesKey(userId), Object.fromEntries(Object.entries(lines).slice(-MAX_LINES)))
  }, [userId, lines])
  const addLine = useCallback(
    (taskId: string, line: string) => setLines(known => ({ ...known, [taskId]: line })),
    [],
  )
  return { lines, addLine }
}

const onlyTexts = (stored: Readonly<Record<string, unknown>>): Lines =>
  Object.fromEntries(
    Object.entries(stored).filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
  )
