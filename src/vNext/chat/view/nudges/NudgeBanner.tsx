import { Lightbulb } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button } from '../../../shell/ui'
import { useComposer, useComposerState } from '../../composer/composerContext'
import { useContextEstimate } from '../../composer/contextEstimate'
import { useChatPage } from '../../state/chatPage'
import { useChat, useChatActions } from '../../state/chatState'
import { useConversationNavigation } from '../useConversationNavigation'
import {
  dueNudge,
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
  const conversationId = useChat(state => state.conversation?.id ?? null)
  // Advice about one conversation must not stand over another.
  return user && <UserNudge key={`${user.id} ${conversationId}`} userId={user.id} />
}

function UserNudge({ userId }: { readonly userId: string }) {
  const { t } = useI18n()
  const [nudge, setNudge] = useNudge(userId)
  const act = useNudgeActions()
  if (!nudge) return null
  const { text, action } = { action: undefined, ...NUDGES[nudge.kind] }
  const dismiss = () => {
    markNudgeShown(userId, nudge.kind, nudge.scope)
    setNudge(null)
  }
  return (
    <div className="qc-chat-tip" role="status">
      <Lightbulb size={16} className="qc-icon" />
      <p>{t(text)}</p>
      {action && (
        <Button
          small
          onClick={() => {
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

function useNudge(userId: string): readonly [Nudge | null, (nudge: Nudge | null) => void] {
  const [nudge, setNudge] = useState<Nudge | null>(null)
  const { tokens, window } = useContextEstimate()
  const conversationId = useChat(state => state.conversation?.id ?? null)
  const lastActivity = useChat(state => state.items.at(-1)?.createdAt ?? '')
  const isLongDraft = useComposerState(state => state.draft.length > LONG_PASTE_CHARS)
  const effortStreak = useComposerState(state => state.effortStreak)
  const searchStreak = useComposerState(state => state.searchStreak)

  useEffect(() => {
    if (nudge) return
    const isNew = ({ kind, scope }: Nudge) => !wasNudgeShown(userId, kind, scope)
    const lastActivityMs = Date.parse(lastActivity)
    const moment = { conversationId, tokens, window, lastActivityMs, now: Date.now(), isLongDraft }
    const next = dueNudge(moment, isNew) ?? nudgeAfterSend(effortStreak, searchStreak, isNew)
    if (next) setNudge(next)
  }, [userId, nudge, conversationId, tokens, window, lastActivity, isLongDraft, effortStreak, searchStreak])

  return [nudge, setNudge]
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
