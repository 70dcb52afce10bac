import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { changeInTurn, forgetChange } from './changesInTurn'

/**
 * What a part of a list shows. When the rows of the whole list have changed and this part may wait, it keeps its
 * old content until its turn has come.
 */
export function useRenewedInTurn(rows: unknown, mayWait: boolean, draw: () => ReactNode): ReactNode {
  const shown = useRef<{ readonly rows: unknown; readonly content: ReactNode } | null>(null)
  const [turn, setTurn] = useState<{ readonly rows: unknown } | null>(null)
  const last = shown.current
  const isWaiting = mayWait && last !== null && last.rows !== rows && turn?.rows !== rows
  const content = isWaiting ? last.content : draw()

  useLayoutEffect(() => {
    if (!isWaiting) shown.current = { rows, content }
  })
  useEffect(() => {
    if (!isWaiting) return
    const part = {}
    changeInTurn(part, 'renewed', () => setTurn({ rows }))
    return () => forgetChange(part)
  }, [isWaiting, rows])
  return content
}
