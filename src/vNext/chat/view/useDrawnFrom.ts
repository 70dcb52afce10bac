import { startTransition, useEffect, useState } from 'react'
import { useChat } from '../state/chatState'
import { rowsToFill } from './scrollRules'

const MORE_ROWS = 8
const ALL = Number.POSITIVE_INFINITY

/**
 * The index of the first message to draw. The page itself comes first, then the end of the conversation;
 * what stands above follows in small steps that let taps and keys go first.
 */
export function useDrawnFrom(hasRows: boolean, isReturning: boolean): number {
  const conversationId = useChat(state => state.conversation?.id ?? null)
  const items = useChat(state => state.items)
  const isLocating = useChat(state => state.locateMessageId !== null) || isReturning
  const total = items.length
  const firstId = items[0]?.id
  /** How many of the last messages are drawn; null while there are none. */
  const [drawn, setDrawn] = useState({ conversationId, firstId, rows: total > 0 ? 0 : null })

  const enough = () => rowsToFill(items, { width: innerWidth, height: innerHeight })
  const rowsNow = () => {
    if (total === 0) return null
    // The message that is looked for may be any.
    if (isLocating) return ALL
    // A new chat that becomes a conversation goes on as it is.
    const isOther = drawn.conversationId !== conversationId && drawn.conversationId !== null
    const rows = isOther ? enough() : (drawn.rows ?? enough())
    // Earlier messages that were loaded come in steps, too, above those that stand already.
    const older = rows === ALL ? items.findIndex(({ id }) => id === drawn.firstId) : 0
    if (older > MORE_ROWS) return total - older + MORE_ROWS
    return rows < total ? rows : ALL
  }
  const rows = rowsNow()
  if (rows !== drawn.rows || conversationId !== drawn.conversationId || firstId !== drawn.firstId) {
    setDrawn({ conversationId, firstId, rows })
  }

  useEffect(() => {
    // A step that is on its way would take back what was set while drawing.
    if (isLocating) setDrawn(drawn => ({ ...drawn, rows: ALL }))
  }, [isLocating])

  useEffect(() => {
    if (rows === null || rows === ALL || (rows > 0 && !hasRows)) return
    startTransition(() =>
      setDrawn({ conversationId, firstId, rows: rows === 0 ? enough() : rows + MORE_ROWS }),
    )
  })

  return rows === null ? 0 : Math.max(0, total - rows)
}
