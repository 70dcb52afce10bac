import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useToast } from '../../shell/kit/ui'
import { isChatClosed } from '../rules/conversationRules'
import { useChat, useChatActions } from '../state/chatState'
import { createMessageScroller, type MessageScroller, rowOf } from './messageScroller'
import { LOCATE_GAP_PX, locateMessage, type ScrollPlace } from './scrollRules'

const FLASH_MS = 1800
const STEP_PX = 4
/** Whoever has not scrolled for so long is reading. */
const REST_MS = 3000

interface MessageScroll {
  readonly scroller: RefObject<MessageScroller | null>
  /** Far enough above the end for ways back to show. */
  readonly isFar: boolean
  /** The reader is on the way to something earlier. */
  readonly isGoingBack: boolean
  readonly locatedId: string | null
}

/** Connects the region's scrolling to the messages in it. */
export function useMessageScroll(
  region: RefObject<HTMLElement | null>,
  drawnFrom: number,
  hasRows: boolean,
  onScroll: (place: ScrollPlace, previousTop: number) => void,
): MessageScroll {
  const scroller = useRef<MessageScroller>(null)
  const [isFar, setIsFar] = useState(false)
  const [isGoingBack, setIsGoingBack] = useState(false)
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined)
  const report = useRef(onScroll)
  useLayoutEffect(() => {
    report.current = onScroll
  })

  useLayoutEffect(() => {
    if (!region.current) return
    const created = createMessageScroller(region.current, (place, previousTop, far) => {
      setIsFar(far)
      const step = place.top - previousTop
      if (Math.abs(step) > STEP_PX) {
        clearTimeout(rest.current)
        setIsGoingBack(step < 0)
        if (step < 0) rest.current = setTimeout(() => setIsGoingBack(false), REST_MS)
      }
      report.current(place, previousTop)
    })
    scroller.current = created
    return () => {
      created.stop()
      clearTimeout(rest.current)
      scroller.current = null
    }
  }, [region])

  const conversationId = useChat(state => state.conversation?.id ?? null)
  const items = useChat(state => state.items)
  const phase = useChat(state => state.phase)
  const isShown = !useChat(isChatClosed)
  const isAsking = useChat(state => state.phase !== 'idle' && !state.compacting)
  const wasAsking = useRef(isAsking)
  const lastConversation = useRef(conversationId)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new phase may have changed the rows, too
  useLayoutEffect(() => {
    // A new chat that becomes a conversation goes on where it is.
    if (lastConversation.current !== conversationId && lastConversation.current !== null) {
      scroller.current?.reset()
    }
    lastConversation.current = conversationId
    if (isAsking && !wasAsking.current) scroller.current?.goOn(items)
    wasAsking.current = isAsking
    if (isShown && (hasRows || items.length === 0)) scroller.current?.follow(items.slice(drawnFrom))
  }, [conversationId, items, drawnFrom, hasRows, phase, isAsking, isShown])

  return { scroller, isFar, isGoingBack, locatedId: useLocated(region, scroller) }
}

/** Scrolls to the message that was looked up, and marks it for a moment. */
function useLocated(
  region: RefObject<HTMLElement | null>,
  scroller: RefObject<MessageScroller | null>,
): string | null {
  const { t } = useI18n()
  const toast = useToast()
  const { locateHandled } = useChatActions()
  const wanted = useChat(state => state.locateMessageId)
  const items = useChat(state => (state.locateMessageId === null ? null : state.items))
  const itemsFromCache = useChat(state => state.itemsFromCache)
  const isLoading = useChat(state => state.loading)
  const [locatedId, setLocatedId] = useState<string | null>(null)

  useEffect(() => {
    if (wanted === null || !items?.length || isLoading) return
    const located = locateMessage(items, wanted, itemsFromCache)
    if (located === 'wait') return
    if (located === 'missing') toast(t('消息在更早的历史里，进入会话后上翻查看'))
    else {
      const row = region.current && rowOf(region.current, located.found.id)
      if (row) {
        scroller.current?.toRow(row, LOCATE_GAP_PX)
        setLocatedId(located.found.id)
      }
    }
    locateHandled()
  }, [wanted, items, itemsFromCache, isLoading, region, scroller, toast, t, locateHandled])

  useEffect(() => {
    if (locatedId === null) return
    const timer = setTimeout(() => setLocatedId(null), FLASH_MS)
    return () => clearTimeout(timer)
  }, [locatedId])
  return locatedId
}
