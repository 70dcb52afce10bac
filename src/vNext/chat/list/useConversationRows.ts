import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import type { Conversation } from '../../core/api/types'
import { useAction } from '../../shell/kit/data/useAction'
import { useLatest } from '../../shell/kit/data/useLatest'
import { pushBackHandler, runBackHandler } from '../../shell/kit/routing/backStack'
import { isComposing } from '../../shell/kit/ui'
import { useChat, useChatActions } from '../state/chatState'
import { filterConversations, pruneSelection, toggleInSet } from './listRules'

interface RowsState {
  readonly query: string
  /** The row whose actions are unfolded; its delete button asks for a second press once armed. */
  readonly unfolded: { readonly id: string; readonly isArmed: boolean } | null
  readonly renamingId: string | null
  /** The chosen ids; null outside the choosing of several. */
  readonly selected: ReadonlySet<string> | null
}

const AT_REST: RowsState = { query: '', unfolded: null, renamingId: null, selected: null }

export type RowOperation = 'togglePin' | 'toggleMemoryOff' | 'duplicateConversation' | 'deleteConversation'

/** What rows can ask for; the same functions for the life of the list, so that rows render on their own. */
export interface RowActions {
  open(conversation: Conversation): void
  toggleUnfolded(id: string): void
  armDelete(id: string): void
  run(operation: RowOperation, conversation: Conversation): void
  startRename(id: string): void
  cancelRename(): void
  rename(conversation: Conversation, title: string): void
  select(id: string): void
}

interface RowWork {
  readonly id: string
  /** Answers whether it was done. */
  readonly work: () => Promise<boolean>
}

interface RowsOptions {
  readonly open: boolean
  readonly isPane: boolean
  readonly onSwitch: (conversation: Conversation) => void
}

/** The state of the conversation list: what is searched for, unfolded, renamed and chosen. */
export function useConversationRows({ open, isPane, onSwitch }: RowsOptions) {
  const conversations = useChat(state => state.conversations)
  const chat = useChatActions()
  const [state, setState] = useState(AT_REST)
  const latestSwitch = useLatest(onSwitch)
  const change = (patch: Partial<RowsState>) => setState(now => ({ ...now, ...patch }))

  if (!open && state !== AT_REST) setState(AT_REST)
  const { query, selected } = state
  const listed = useMemo(() => filterConversations(conversations, query), [conversations, query])
  const kept = useMemo(
    () =>
      selected &&
      pruneSelection(
        selected,
        listed.map(({ id }) => id),
      ),
    [selected, listed],
  )
  if (kept !== selected && open) change({ selected: kept })

  const { run, busy } = useAction({
    send: ({ work }: RowWork) => work(),
    onDone: (isDone, { id }) =>
      isDone &&
      setState(now => ({
        ...now,
        ...(now.unfolded?.id === id && { unfolded: null }),
        ...(now.renamingId === id && { renamingId: null }),
      })),
  })
  const actions = useMemo(
    (): RowActions => ({
      open: conversation => latestSwitch.current(conversation),
      toggleUnfolded: id =>
        setState(now => ({ ...now, unfolded: now.unfolded?.id === id ? null : { id, isArmed: false } })),
      armDelete: id => setState(now => ({ ...now, unfolded: { id, isArmed: true } })),
      run: (operation, conversation) =>
        run({ id: conversation.id, work: () => chat[operation](conversation) }),
      startRename: id => setState(now => ({ ...now, unfolded: null, renamingId: id })),
      cancelRename: () => setState(now => ({ ...now, renamingId: null })),
      rename: (conversation, title) =>
        run({ id: conversation.id, work: () => chat.renameConversation(conversation, title) }),
      select: id =>
        setState(now =>
          now.selected
            ? { ...now, selected: toggleInSet(now.selected, id) }
            : { ...now, unfolded: null, renamingId: null, selected: new Set([id]) },
        ),
    }),
    [chat, latestSwitch, run],
  )

  const isSelecting = selected !== null
  const stopSelecting = () => change({ selected: null })
  useBackHandler(isSelecting, stopSelecting)
  const isUnfolded = state.unfolded !== null
  const isRenaming = state.renamingId !== null
  useBackHandler(isUnfolded, () => change({ unfolded: null }))
  useBackHandler(isRenaming, actions.cancelRename)
  useEscapeAsBack(isPane && (isSelecting || isUnfolded || isRenaming))

  return {
    ...state,
    isBusy: busy,
    listed,
    actions,
    setQuery: (text: string) => change({ query: text }),
    setSelected: (ids: ReadonlySet<string>) => change({ selected: ids }),
    stopSelecting,
  }
}

export type ConversationRows = ReturnType<typeof useConversationRows>

function useBackHandler(isActive: boolean, onBack: () => void) {
  const back = useEffectEvent(onBack)
  useEffect(() => {
    if (!isActive) return
    return pushBackHandler(() => {
      back()
      return true
    })
  }, [isActive])
}

/** The pane is no modal surface: nothing else would hand it the Escape key. */
function useEscapeAsBack(isActive: boolean) {
  useEffect(() => {
    if (!isActive) return
    const onKeyDown = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || isComposing(event)) return
      event.preventDefault()
      event.stopImmediatePropagation()
      runBackHandler()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [isActive])
}
