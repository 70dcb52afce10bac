/*
 * Chooses advice from the state of the chat and the composer, shows it with a way to act on it,
 * and records it once it is dismissed. An effect weighs the current moment after each relevant
 * change: standing advice stays while it is true, otherwise the rules in `nudges` pick the next.
 * Sends are counted by comparing the composer's counter with refs, so advice about a streak comes
 * only right after a send. Dismissing writes the mark and keeps everything quiet until that
 * counter changes.
 */
import { Lightbulb } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button } from '../../../shell/kit/ui'
import { useComposer, useComposerState } from '../../composer/composerContext'
import { useContextEstimate } from '../../composer/contextEstimate'
import { useChatPage } from '../../state/chatPage'
import { useChat, useChatActions } from '../../state/chatState'
import { useConversationNavigation } from '../useConversationNavigation'
import {
  dueNudge,
  isNudgeTrue,
  LONG_PASTE_CHARS,
  markNudgeShown,
  NUDGE_ACTION_LABELS,
  NUDGES,
  type Nudge,
  type NudgeAction,
  nudgeAfterSend,
  wasNudgeShown,
} from './nudges'

/** One piece of advice at a time, each given once. */
export function NudgeBanner() {
  const { user } = useSession()
  // The id is part of the key below, so a change of conversation mounts a fresh component: the
  // advice is dropped and both refs start again from the current count of sends.
  const conversationId = useChat(state => state.conversation?.id ?? null)
  // Advice about one conversation must not stand over another.
  return user && <UserNudge key={`${user.id} ${conversationId}`} userId={user.id} />
}

function UserNudge({ userId }: { readonly userId: string }) {
  const { t } = useI18n()
  const { nudge, dismiss } = useNudge(userId)
  const act = useNudgeActions()
  if (!nudge) return null
  // Not every kind has an action. The default comes before the spread, so the kind's own action
  // replaces it where there is one.
  const { text, action } = { action: undefined, ...NUDGES[nudge.kind] }
  return (
    <div className="qc-chat-tip" role="status">
      <Lightbulb size={16} className="qc-icon" />
      <p>{t(text)}</p>
      {action && (
        <Button
          small
          onClick={() => {
            // The mark is written first, so advice counts as given even if the action throws or
            // leads to another conversation.
            dismiss()
            act[action]()
          }}
        >
          {t(NUDGE_ACTION_LABELS[action])}
        </Button>
      )}
      <Button small variant="text" onClick={dismiss}>
        {t('知道了')}
      </Button>
    </div>
  )
}

function useNudge(userId: string) {
  const [nudge, setNudge] = useState<Nudge | null>(null)
  const { tokens, window } = useContextEstimate()
  const conversationId = useChat(state => state.conversation?.id ?? null)
  const lastActivity = useChat(state => state.items.at(-1)?.createdAt ?? '')
  const hasOwnEffort = useChat(state => state.settings.reasoningEffort !== 'default')
  const forcesSearch = useComposerState(state => state.webSearch === 'on')
  const isLongDraft = useComposerState(state => state.draft.length > LONG_PASTE_CHARS)
  const sends = useComposerState(state => state.sends)
  const composer = useComposer()
  /** The sends that had been looked at, and those after which the user wanted no more advice. */
  const seenSends = useRef(sends)
  const quietSends = useRef<number>(null)

  useEffect(() => {
    // True only in the first run after a send, since the ref is brought up to date at once. A
    // later run, for a changed draft say, sees false, and a send made while advice stands is used
    // up too.
    const hasSent = seenSends.current !== sends
    seenSends.current = sends
    const lastActivityMs = Date.parse(lastActivity)
    const conversation = { conversationId, tokens, window, lastActivityMs, now: Date.now() }
    const moment = { ...conversation, isLongDraft, hasOwnEffort, forcesSearch }
    // Standing advice is not replaced by weightier advice while it is true. This also ends the
    // extra run that setting it causes, as `nudge` is a dependency.
    if (nudge && isNudgeTrue(nudge, moment)) return
    const isNew = ({ kind, scope }: Nudge) => !wasNudgeShown(userId, kind, scope)
    const { effortStreak, searchStreak } = composer.store.getState()
    // What the conversation or draft calls for goes before advice about streaks. If advice was
    // dismissed at 6 sends, this gives null until the counter differs from 6.
    const next =
      quietSends.current === sends
        ? null
        : (dueNudge(moment, isNew) ?? (hasSent ? nudgeAfterSend(effortStreak, searchStreak, isNew) : null))
    setNudge(next)
  }, [
    userId,
    nudge,
    conversationId,
    tokens,
    window,
    lastActivity,
    isLongDraft,
    hasOwnEffort,
    forcesSearch,
    sends,
    composer,
  ])

  const dismiss = () => {
    // Marked here and not when shown, so advice that vanished because it became untrue can return
    // later.
    if (nudge) markNudgeShown(userId, nudge.kind, nudge.scope)
    quietSends.current = sends
    setNudge(null)
  }
  return { nudge, dismiss }
}

function useNudgeActions(): Readonly<Record<NudgeAction, () => void>> {
  const page = useChatPage()
  const composer = useComposer()
  const { updateSettings } = useChatActions()
  const { startNewChat } = useConversationNavigation()
  return {
    'new-chat': startNewChat,
    compact: () => page.open('context'),
    'default-effort': () => void updateSettings({ reasoningEffort: null }),
    'auto-search': () => composer.setWebSearch('auto'),
  }
}
