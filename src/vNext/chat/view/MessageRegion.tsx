/*
 * Holds the scrolling area of the chat and chooses what fills it: a skeleton while loading, an
 * error, the start screen for an empty chat, or the messages. Control runs in a circle: the lazily
 * loaded list reports its rows through setHasRows, and that flag feeds the hooks that choose the
 * first drawn message, restore the reading place and drive the scroller. The buttons and effects
 * then move the view through the scroller ref. AnswerAnnouncement speaks the end of an answer to
 * screen readers, and useReading turns scroll positions into reading or not reading.
 */
import { ArrowDown, ArrowUp, ArrowUpToLine } from 'lucide-react'
import { type CSSProperties, useCallback, useEffect, useRef, useState } from 'react'
import type { ChatItem, DivinationPayload } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, classes, ErrorState } from '../../shell/kit/ui'
import { LazyPart } from '../../shell/kit/ui/LazyPart'
import { LazyPartOffline } from '../../shell/kit/ui/LazyPartOffline'
import { useChatBackground, useComposer } from '../composer/composerContext'
import { ChatSkeleton } from '../message/ChatSkeleton'
import { useChatPage } from '../state/chatPage'
import { useChat, useChatActions } from '../state/chatState'
import './messageRegion.css'
import { MessageListPart } from './messageListPart'
import { StartScreen } from './StartScreen'
import { nextReading, type ScrollPlace } from './scrollRules'
import { useStory } from './story/useStory'
import { useDrawnFrom } from './useDrawnFrom'
import { useKeptReading, useReturnToReading } from './useKeptReading'
import { useMessageScroll } from './useMessageScroll'
import type { ChosenToolbar } from './useMessageTools'

interface Reading {
  readonly isReading: boolean
  readonly change: (isReading: boolean) => void
}

interface MessageRegionProps {
  readonly hideModules: boolean
  readonly toolbar: ChosenToolbar | null
  /** Whether a story is being read further up; null where the composer never leaves. */
  readonly reading: Reading | null
}

/** The messages, their scrolling, and the ways back to other places among them. */
export function MessageRegion({ hideModules, toolbar, reading }: MessageRegionProps) {
  const { t } = useI18n()
  const region = useRef<HTMLDivElement>(null)
  const total = useChat(state => state.items.length)
  const isLoading = useChat(state => state.loading)
  const loadError = useChat(state => state.loadError)
  const { reload } = useChatActions()
  const mode = useChat(state => state.mode)
  const { url: background } = useChatBackground()
  const watchReading = useReading(reading)
  // True only while the list stands in the DOM. Loading being over is not enough, as the list's
  // code may still be on its way and there would be nothing to scroll.
  const [hasRows, setHasRows] = useState(false)
  const reader = useKeptReading(region)
  // A place still being sought is passed along, since the message to return to may lie before
  // those that would otherwise be drawn.
  const drawnFrom = useDrawnFrom(hasRows, reader.sought !== null)
  const { scroller, isFar, isGoingBack, locatedId } = useMessageScroll(
    region,
    drawnFrom,
    hasRows,
    watchReading,
  )
  // Has to follow useMessageScroll, whose scroller it uses.
  useReturnToReading(region, scroller, hasRows, reader)

  useEffect(() => {
    // Beside the messages themselves, not after them; what fails here is asked for again by the list.
    if (isLoading) MessageListPart.preload().catch(() => {})
  }, [isLoading])

  // Kept stable because the list names it in an effect's dependencies; a new function per render
  // would schedule another scroll each time.
  const followEnd = useCallback(() => scroller.current?.followEnd(), [scroller])
  const { chart } = useStory()
  // Reduced to a string so that the effect below compares by value. A chart object that arrives
  // again with the same tarot seed gives the same string and does not move the view.
  const draw = chart?.payload && drawOf(chart.payload)
  useEffect(() => {
    if (draw) scroller.current?.showNewChart()
  }, [draw, scroller])

  // Kept here and not in the list, so it survives the list unmounting while another conversation
  // loads. It is changed in place, and adding to it causes no render.
  const [answered] = useState(() => new Set<string>())
  const hasWaysBack = isFar && total > 0
  // They lie over the first lines: in sight only while one looks for something earlier.
  const away = classes('qc-chat-jumps', !hasWaysBack && 'is-hidden', !isGoingBack && 'is-resting')
  // The buttons stay in the DOM while hidden, so they are taken out of the tab order; otherwise
  // the keyboard could land on something out of sight.
  const tabIndex = hasWaysBack ? 0 : -1
  return (
    <div className="qc-chat-region">
      {mode === 'chat' && (
        <div className={away}>
          <button type="button" tabIndex={tabIndex} onClick={() => scroller.current?.toTop()}>
            <ArrowUpToLine size={14} className="qc-icon" />
            <span>{t('顶部')}</span>
          </button>
          <button type="button" tabIndex={tabIndex} onClick={() => scroller.current?.toPrevious()}>
            <ArrowUp size={14} className="qc-icon" />
            <span>{t('上一条')}</span>
          </button>
        </div>
      )}
      <AnswerAnnouncement />
      {/* biome-ignore lint/a11y/useSemanticElements: a section would need a heading */}
      <div
        ref={region}
        role="region"
        aria-label={t('对话消息')}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it
        tabIndex={0}
        className={classes('qc-chat-scroll', background && 'has-bg')}
        style={background ? ({ '--qc-chat-bg': `url("${background}")` } as CSSProperties) : undefined}
      >
        {isLoading ? (
          <ChatSkeleton />
        ) : loadError ? (
          <ErrorState error={loadError} onRetry={reload} />
        ) : total === 0 ? (
          <StartScreen hideModules={hideModules} />
        ) : (
          drawnFrom < total && (
            <>
              <OlderMessages />
              <LazyPart
                source={MessageListPart}
                fallback={<ChatSkeleton />}
                offline={retry => <LazyPartOffline onRetry={retry} />}
                from={drawnFrom}
                locatedId={locatedId}
                toolbar={toolbar}
                answered={answered}
                onShown={setHasRows}
                onWaysOn={followEnd}
              />
            </>
          )
        )}
      </div>
      <button
        type="button"
        className={classes('qc-chat-toend', !hasWaysBack && 'is-hidden')}
        tabIndex={tabIndex}
        aria-label={t('回到底部')}
        title={t('回到底部')}
        onClick={() => scroller.current?.toEnd()}
      >
        <ArrowDown size={18} className="qc-icon" />
      </button>
    </div>
  )
}

/** Every answer brings the chart anew: this tells a new draw from the one that is known. */
const drawOf = (chart: DivinationPayload): string => (chart.kind === 'tarot' ? chart.seed : chart.kind)

function OlderMessages() {
  const { t } = useI18n()
  const hasMore = useChat(state => state.messagesHasMore)
  const isLoading = useChat(state => state.loadingOlderMessages)
  const { loadOlderMessages } = useChatActions()
  if (!hasMore) return null
  return (
    <div className="qc-chat-older">
      <Button small variant="ghost" disabled={isLoading} onClick={loadOlderMessages}>
        {t(isLoading ? '加载中…' : '加载更早的消息')}
      </Button>
    </div>
  )
}

/** Says how an answer ended to those who do not see it. */
function AnswerAnnouncement() {
  const { t } = useI18n()
  const phase = useChat(state => state.phase)
  // Null while an answer is under way, so its growing text does not render this component. The
  // items come back together with the idle phase.
  const items = useChat(state => (state.phase === 'idle' ? state.items : null))
  // Starts equal to the current values, so opening a conversation that already ends in an answer
  // announces nothing.
  const previous = useRef({ phase, items })
  const [text, setText] = useState('')
  useEffect(() => {
    // Read the old values before overwriting them; in the other order, nothing would ever differ.
    const before = previous.current
    previous.current = { phase, items }
    // An answer whose line broke may come in the end.
    const hasFailed = ({ id }: ChatItem) =>
      before.items?.some(item => item.id === id && item.role === 'assistant' && item.status === 'failed')
    // Looks for an answer that had failed at the last idle look and is completed now. The phase
    // can stay idle throughout, so comparing phases alone would miss it.
    const late = items?.find(item => item.status === 'completed' && hasFailed(item))
    const last = late ?? items?.findLast(({ role }) => role === 'assistant')
    // Two ways to end. Normally the phase returns to idle from another one. After a broken line,
    // say, "failed" is announced first; when that same id later turns up completed, late is set
    // and the completion is announced too. A switch between idle conversations matches neither.
    const hasEnded = phase === 'idle' && (before.phase !== 'idle' || late)
    // The same words are read out again only when they were gone.
    if (phase !== 'idle') setText('')
    // Leaves the text as it was, so changes to the items that end no answer say nothing new.
    if (!hasEnded || !last) return
    if (last.status === 'completed') setText(t('回答已完成'))
    if (last.status === 'failed') setText(t('回答失败：{msg}', { msg: last.error?.message ?? '' }))
    if (last.status === 'cancelled') setText(t('已停止生成'))
  }, [phase, items, t])
  return (
    <p className="qc-sr" aria-live="polite">
      {text}
    </p>
  )
}

function useReading(reading: Reading | null) {
  const page = useChatPage()
  const composer = useComposer()
  // The list is taller while the composer is away; that must not count as a way towards the end.
  const openHeight = useRef(0)
  // Made anew on each render, so it works with the latest reading state. Where reading is null,
  // scrolling never hides the composer.
  return (place: ScrollPlace, previousTop: number) => {
    if (!reading) return
    const { isReading, change } = reading
    // Recorded only while the composer is present and frozen during reading. If the view is 500
    // high and grows to 620 once the composer leaves, nextReading is still given 500.
    if (!isReading) openHeight.current = place.viewHeight
    // The null check keeps a missing text box from matching an activeElement that is null as well.
    const hasFocus = composer.textBox !== null && composer.textBox === document.activeElement
    // Runs on every call, even when the answer is unchanged. A focused composer or an open board
    // is passed along as use of the composer.
    change(
      nextReading({
        isReading,
        previousTop,
        place: { ...place, viewHeight: openHeight.current },
        isComposerInUse: hasFocus || page.store.getState().isBoardOpen,
      }),
    )
  }
}
