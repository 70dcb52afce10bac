import { type RefObject, useLayoutEffect, useState } from 'react'
import type { ChatItem } from '../../core/api/types'
import { isAlike, readKept, writeKept } from '../../shell/kit/data/keptViews'
import { useKeptPlace } from '../../shell/kit/data/useKept'
import { isChatClosed } from '../rules/conversationRules'
import { useChat, useChatSnapshot } from '../state/chatState'
import { type MessageScroller, placeOf, rowOf } from './messageScroller'
import { distanceToEnd, FAR_PX, locateMessage } from './scrollRules'
import { topIn } from './topIn'

/** A message far above the end, and where it begins in the view. */
interface Reading {
  readonly id: string
  readonly gap: number
}

const AT_END: Reading = { id: '', gap: 0 }

function readingIn(region: HTMLElement, items: readonly ChatItem[]): Reading {
  if (distanceToEnd(placeOf(region)) < FAR_PX) return AT_END
  const { top } = region.getBoundingClientRect()
  // Only the server's ids outlast the page.
  const idOf = (row: HTMLElement) => items.find(({ id }) => id === row.dataset.mid)?.serverId
  const rows = [...region.querySelectorAll<HTMLElement>('[data-mid]')].filter(idOf)
  const row = rows.find(row => row.getBoundingClientRect().bottom > top) ?? rows.at(-1)
  const id = row && idOf(row)
  return id ? { id, gap: Math.round(topIn(region, row) - region.scrollTop) } : AT_END
}

/** What was being read as the page was left, until it is found again: "back" and a reload lead there. */
export function useKeptReading(region: RefObject<HTMLElement | null>) {
  const place = useKeptPlace('reading')
  const chat = useChatSnapshot()
  const [sought, setSought] = useState(() => {
    const kept = place && readKept(place)
    return isAlike(kept, AT_END) && kept.id !== '' ? kept : null
  })

  useLayoutEffect(() => {
    const box = region.current
    if (!box || !place) return
    // Whoever leaves before the line is found again looks for it the next time.
    const keep = () => writeKept(place, sought ?? readingIn(box, chat().items))
    window.addEventListener('pagehide', keep)
    return () => {
      window.removeEventListener('pagehide', keep)
      keep()
    }
  }, [region, place, chat, sought])
  return { sought, found: () => setSought(null) }
}

/** Goes there before anything is painted; older messages may have to come from the server first. */
export function useReturnToReading(
  region: RefObject<HTMLElement | null>,
  scroller: RefObject<MessageScroller | null>,
  hasRows: boolean,
  { sought, found }: ReturnType<typeof useKeptReading>,
): void {
  const items = useChat(state => (sought ? state.items : null))
  const isCopy = useChat(state => state.itemsFromCache || state.visit === 0)
  const isClosed = useChat(isChatClosed)
  useLayoutEffect(() => {
    if (!sought || !items) return
    // A conversation that is opened from a new chat begins at its end.
    if (!isClosed && items.length === 0) return found()
    if (!hasRows) return
    const located = locateMessage(items, sought.id, isCopy)
    if (located === 'wait') return
    const row = located !== 'missing' && region.current && rowOf(region.current, located.found.id)
    if (row) scroller.current?.goBackTo(row, sought.gap)
    found()
  })
}
