import type { Conversation } from '../../core/api/types'
import {
  isOnboardingDone,
  markOnboardingDone,
  repairOnboardingMark,
  requestWelcomeTour,
  seedCoachMarks,
  startTipsClock,
  takeOnboardingReplay,
  takeOnboardingReturn,
} from '../../shell/kit/guides/marks'
import type { ChatActions } from '../state/chatState'
import { markWorkbenchTourSeen } from '../workbenchLayout'
import { type ChatCore, runOnce } from './chatCore'
import type { ConversationView } from './conversationView'

/** Shows the welcome tour to newcomers, and again to whoever asks for it. */
export function createWelcomeTour(core: ChatCore, view: ConversationView) {
  const { userId, clock, openPage } = core
  let tour: { readonly veteran: boolean; close: () => void } | null = null

  const hasOwnTalks = (conversations: readonly Conversation[]) => conversations.some(({ demo }) => !demo)

  function show(veteran = hasOwnTalks(core.facts().conversations)) {
    if (tour) return
    tour = { veteran, close: requestWelcomeTour({ veteran, onFinish: finish }) }
  }

  function finish(destination?: 'gallery') {
    const now = clock.now()
    markOnboardingDone(userId, now)
    seedCoachMarks(userId)
    markWorkbenchTourSeen(userId)
    startTipsClock(userId, now)
    tour?.close()
    tour = null

    const returnPath = takeOnboardingReturn()
    if (destination === 'gallery') openPage('/videos')
    else if (returnPath) openPage(returnPath)
    else if (core.facts().conversation?.demo) view.newChat()
  }

  let isReplay = false
  const greet = runOnce(
    core,
    // Only the conversations tell a newcomer, and this device may not know them yet.
    ({ boot, hasBootCache }) => boot === 'ready' || (isReplay && (boot === 'failed' || hasBootCache)),
    () => {
      if (isReplay) return show()
      repairOnboardingMark(userId)
      if (!isOnboardingDone(userId)) show()
    },
  )

  const actions: Pick<ChatActions, 'replayTutorial'> = { replayTutorial: () => show() }

  return {
    actions,
    start() {
      if (tour) {
        const { veteran } = tour
        tour = null
        show(veteran)
      }
      isReplay ||= takeOnboardingReplay()
      const stopWaiting = greet()
      return () => {
        stopWaiting()
        tour?.close()
      }
    },
  }
}
