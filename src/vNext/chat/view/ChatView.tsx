/*
 * Lays out the chat screen. ChatView creates one page store and puts it, the composer and the
 * story in context for Shell and whatever Shell draws. Shell combines the measured width, the chat
 * mode, the workbench setting and the fold flag to decide whether the conversation list stands as
 * a pane, waits as a drawer or is left out. The drawer's open state lives in the page store as the
 * surface 'conversations', so Shell opens it and Conversations closes it. ChatScreenArea then
 * stacks the header, messages, banners and composer, and remembers in which conversation a story
 * is being read.
 */
import { type CSSProperties, useCallback, useEffect, useState, useSyncExternalStore } from 'react'
import { useSession } from '../../core/contexts'
import { isNativeApp } from '../../core/device/platform'
import { roleplayCardPalette } from '../../roleplay/roleplayPalette'
import '../../roleplay/tavern.css'
import { useWideLayout } from '../../shell/kit/routing/wideLayout'
import { classes } from '../../shell/kit/ui'
import { LazyPart, lazyPart } from '../../shell/kit/ui/LazyPart'
import { CheckinBadge } from '../../wallet/checkinBadge'
import { Composer } from '../composer/Composer'
import { ComposerProvider } from '../composer/ComposerProvider'
import { useComposer, useComposerState } from '../composer/composerContext'
import { ConversationList } from '../list/ConversationList'
import { MessageActionsProvider } from '../message/messageActions'
import { useChat } from '../state/chatState'
import {
  isWorkbenchCollapsed,
  readWorkbenchLayout,
  setWorkbenchCollapsed,
  shouldShowWorkbenchTour,
  subscribeWorkbenchLayout,
} from '../workbenchLayout'
import { Banners } from './Banners'
import { ChatHeader } from './ChatHeader'
import './chatView.css'
import { ChatPageContext, createChatPage, type Stage, useChatPage, useChatPageState } from '../state/chatPage'
import { trackChatViewport } from './layout/trackChatViewport'
import { useWideShell } from './layout/useWideShell'
import { MessageRegion } from './MessageRegion'
import { PresetsError } from './PresetsError'
import { StopPill } from './StopPill'
import { DiceButton } from './story/DiceButton'
import { StoryProvider, useStory } from './story/useStory'
import { LazySurfaces } from './surfaces/LazySurfaces'
import { useArrival } from './useArrival'
import { useClosedWebSearch } from './useClosedWebSearch'
import { useConversationNavigation } from './useConversationNavigation'
import { useMessageTools } from './useMessageTools'

const WorkbenchTour = lazyPart(() => import('./layout/WorkbenchTour'), 'WorkbenchTour')

/** The whole chat screen. What it shows comes from the ChatContext around it. */
export function ChatView() {
  // The function is handed over uncalled, so React runs it on the first render only. The store
  // must keep its identity: a new one on a later render would lose the open surface for everything
  // that reads the context.
  const [page] = useState(createChatPage)
  return (
    <ChatPageContext value={page}>
      <ComposerProvider>
        <StoryProvider>
          <Shell />
        </StoryProvider>
      </ComposerProvider>
    </ChatPageContext>
  )
}

function Shell() {
  const page = useChatPage()
  const { user } = useSession()
  const { wide, shellRef } = useChatShell()
  // Width alone is not enough: a native app with a wide layout still counts as not desktop, and so
  // keeps the module entries and the tour of the pane.
  const isDesktop = useWideLayout() && !isNativeApp()
  const isWorkbench = useSyncExternalStore(subscribeWorkbenchLayout, readWorkbenchLayout) === 'workbench'
  // Seeded from the stored flag once, then held here, because this copy is what makes the shell
  // draw again. A change to the stored flag made elsewhere does not reach it while the shell is
  // mounted.
  const [isCollapsed, setIsCollapsed] = useState(isWorkbenchCollapsed)
  const isTavernRoute = useChat(state => state.mode === 'tavern')
  const isDrawerOpen = useChatPageState(state => state.surface === 'conversations')
  useArrival()
  useClosedWebSearch()

  // Both copies change together: the state redraws now, the stored flag seeds the next mount.
  const collapse = (next: boolean) => {
    setIsCollapsed(next)
    setWorkbenchCollapsed(next)
  }
  // The fold counts only in the workbench layout. With the flag stored as true and another layout
  // chosen, this is false and the pane stays, so a forgotten fold cannot hide the list there.
  const isFolded = isWorkbench && isCollapsed
  // All three must agree. A wide shell in tavern mode has no pane even when unfolded, and since
  // the drawer is drawn only when not wide, that shell holds no list at all.
  const hasPane = wide && !isTavernRoute && !isFolded
  const hasWorkbench = hasPane && isWorkbench
  // A narrow shell opens the drawer through the page store; a wide one has no drawer, so it clears
  // the fold flag instead.
  const showList = wide ? () => collapse(false) : () => page.open('conversations')

  // The drawer is unmounted once the shell is wide, but its surface would stay open in the store
  // and the drawer would come back open at the next narrowing. The surface is read straight from
  // the store, not subscribed to, because only a change of width should run this.
  useEffect(() => {
    if (wide && page.store.getState().surface === 'conversations') page.close()
  }, [wide, page])

  return (
    <div ref={shellRef} className={classes('qc-chat-shell', wide && 'is-wide')}>
      {hasPane && (
        <Conversations
          variant="pane"
          workbench={isWorkbench}
          hideModules={isDesktop}
          onCollapse={() => collapse(true)}
        />
      )}
      {hasWorkbench && !isDesktop && user && <Tour userId={user.id} variant="pane" />}
      {!wide && isDrawerOpen && isWorkbench && user && <Tour userId={user.id} variant="drawer" />}
      <ChatScreenArea
        wide={wide}
        hasWorkbench={hasWorkbench}
        hideModules={isDesktop || hasPane}
        onShowList={hasPane ? null : showList}
      />
      {!wide && <Conversations variant="drawer" workbench={isWorkbench} hideModules={isDesktop} />}
    </div>
  )
}

/** Few still have it before them. */
function Tour(props: { readonly userId: string; readonly variant: 'pane' | 'drawer' }) {
  // Asked once per mount and then frozen, so a tour that has begun is not taken away by a later
  // render in which the stored answer has changed.
  const [isDue] = useState(() => shouldShowWorkbenchTour(props.userId))
  return isDue && <LazyPart source={WorkbenchTour} ahead {...props} />
}

/** The shell's size decides the layout; the on-screen keyboard, how much of it is visible. */
function useChatShell() {
  const composer = useComposer()
  const { shellRef: measureWidth, wide } = useWideShell()
  // One ref feeds both the width measuring and the viewport tracking. It has to be memoized: React
  // detaches and attaches again whenever a ref callback changes, so a new function per render
  // would restart the tracking each time.
  const shellRef = useCallback(
    (shell: HTMLElement | null) => {
      measureWidth(shell)
      if (!shell) return
      // The text box is looked up at each call, not captured here, since it may mount after the
      // shell or be replaced.
      const stopTracking = trackChatViewport(shell, () => composer.textBox)
      // When a ref callback returns a cleanup, React runs that instead of calling the ref with
      // null. The width measuring still expects the null, so it is passed on by hand.
      return () => {
        stopTracking()
        measureWidth(null)
      }
    },
    [measureWidth, composer],
  )
  return { wide, shellRef }
}

interface ConversationsProps {
  readonly variant: 'pane' | 'drawer'
  readonly workbench: boolean
  readonly hideModules: boolean
  readonly onCollapse?: () => void
}

/**
 * Shared by pane and drawer, so both get the same navigation and the same live mark. The props are
 * spread first, and nothing set after them overrides a variant or a collapse handler.
 */
function Conversations(props: ConversationsProps) {
  const page = useChatPage()
  const isOpen = useChatPageState(state => state.surface === 'conversations')
  const isAnswering = useChat(state => state.phase !== 'idle')
  // Sending counts as live too: it covers the stretch in which the composer is handing a message
  // over and the chat phase may still be idle.
  const isSending = useComposerState(state => state.handingOver)
  const { switchTo, startNewChat } = useConversationNavigation()
  return (
    <ConversationList
      {...props}
      open={isOpen}
      onClose={page.close}
      activeLive={isAnswering || isSending}
      onSwitch={switchTo}
      onNewChat={startNewChat}
      checkinBadge={<CheckinBadge />}
    />
  )
}

/**
 * The satisfies clause makes a new Stage without an entry a type error. The script stage carries
 * the tavern class as well, so tavern styles apply to it and script styles only add.
 */
const STAGE_CLASSES = {
  chat: '',
  tavern: 'is-tavern',
  script: 'is-tavern is-tavern-script',
} as const satisfies Record<Stage, string>

interface ScreenProps {
  readonly wide: boolean
  readonly hasWorkbench: boolean
  readonly hideModules: boolean
  readonly onShowList: (() => void) | null
}

function ChatScreenArea({ wide, hasWorkbench, hideModules, onShowList }: ScreenProps) {
  const { stage, card } = useStory()
  const isTavern = stage !== 'chat'
  const conversationId = useChat(state => state.conversation?.id ?? null)
  // Compacting also leaves the idle phase, but it is not an answer, so the stop button stays away
  // during it.
  const isAnswering = useChat(state => state.phase !== 'idle' && !state.compacting)
  const { tools, toolbar } = useMessageTools()

  // Only a narrow tavern gives the composer's room to the story, and only until the conversation changes.
  const canRead = isTavern && !wide
  // Holds the id of the conversation being read, not a flag, so no reset is needed on a switch.
  // Reading in 'a' and moving to 'b' compares 'a' with 'b' and the composer is back in that same
  // render.
  const [readingIn, setReadingIn] = useState<string | null>(null)
  // The null check matters for a chat that has no id yet: both sides would be null, and equal,
  // without anyone reading.
  const isReading = canRead && readingIn !== null && readingIn === conversationId

  // Outside a story, or without a card, the palette is null and no colour variables are set, which
  // leaves the stylesheet's own values in force.
  const palette = isTavern && card ? roleplayCardPalette(card) : null
  const aura = palette && {
    '--qc-aura-ink-l': palette.ink,
    '--qc-aura-soft-l': palette.soft,
    '--qc-aura-ink-d': palette.inkDark,
    '--qc-aura-soft-d': palette.softDark,
  }
  return (
    <MessageActionsProvider value={tools}>
      {/* The sheets stand over the chat, and leave the conversations beside it alone. */}
      <div className="qc-screen qc-chat-column">
        <section
          className={classes('qc-chat-screen', STAGE_CLASSES[stage], isReading && 'is-reading')}
          style={aura as CSSProperties}
        >
          <ChatHeader wide={wide} hasWorkbench={hasWorkbench} onShowList={onShowList} />
          <PresetsError />
          <MessageRegion
            hideModules={hideModules}
            toolbar={toolbar}
            reading={
              canRead ? { isReading, change: next => setReadingIn(next ? conversationId : null) } : null
            }
          />
          <Banners />
          <Composer above={isAnswering && <StopPill />} dice={isTavern && <DiceButton />} />
        </section>
        <LazySurfaces />
      </div>
    </MessageActionsProvider>
  )
}
