import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { changeInTurn, forgetChange } from './changesInTurn'

/**
 * What a part of a list shows, or looks like. When `cause` has changed for the whole list and this part may wait,
 * it stays as it was until its turn has come.
 */
export function useRenewedInTurn<Content>(cause: unknown, mayWait: boolean, draw: () => Content): Content {
  const shown = useRef<{ readonly cause: unknown; readonly content: Content } | null>(null)
  const [turn, setTurn] = useState<{ readonly cause: unknown } | null>(null)
  const last = shown.current
  const isWaiting = mayWait && last !== null && last.cause !== cause && turn?.cause !== cause
  const content = isWaiting ? last.content : draw()

  useLayoutEffect(() => {
    if (!isWaiting) shown.current = { cause, content }
  })
  useEffect(() => {
    if (!isWaiting) return
    const part = {}
    changeInTurn(part, 'renewed', () => setTurn({ cause }))
    return () => forgetChange(part)
  }, [isWaiting, cause])
  return content
}
