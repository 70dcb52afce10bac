import type { ChatItem } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import type { ComposerShelf } from './composerShelf'
import { holdsInput, isComposerBusy } from './composerState'
import { retryDraftOf } from './takenOf'

export interface FailedQuestions {
  /** Takes a failed question back, to be asked again in its place; asks first when that would lose a draft. */
  restoreFailedQuestion(item: ChatItem): void
  confirmReplacement(): void
  cancelReplacement(): void
  dropRetry(): void
}

export function createFailedQuestions(shelf: ComposerShelf, focus: () => void): FailedQuestions {
  const { chat, toast } = shelf

  function restoreFailedQuestion(item: ChatItem): void {
    const state = shelf.store.getState()
    const isIdle = chat.store.getState().phase === 'idle' && !state.handingOver && !isComposerBusy(state)
    if (!isIdle) return
    if (holdsInput(state)) shelf.store.setState({ replacement: item })
    else takeBack(item)
  }

  function takeBack({ id, serverId }: ChatItem): void {
    const { items } = chat.store.getState()
    const question = items.find(item =>
      serverId
        ? item.serverId === serverId && item.role === 'user' && item.status === 'failed'
        : item.id === id,
    )
    if (!question) {
      shelf.store.setState({ replacement: null })
      return
    }
    const retryDraft = serverId ? retryDraftOf(question) : null
    if (serverId && (!retryDraft || question.imagesOmitted)) {
      toast(translate('请先刷新对话，再恢复这条失败提问'))
      chat.actions.reload()
      return
    }
    const before = shelf.store.getState()
    const draft = serverId ? question.content : ''
    shelf.store.setState({ draft, attachments: [], docs: [], replacement: null, retryDraft })
    // What the server never got moves here as it was sent, unless that is over.
    if (!serverId && !chat.actions.takeBack(question)) shelf.store.setState({ ...before, replacement: null })
    focus()
  }

  return {
    restoreFailedQuestion,
    confirmReplacement() {
      const { replacement } = shelf.store.getState()
      if (replacement) takeBack(replacement)
    },
    cancelReplacement: () => shelf.store.setState({ replacement: null }),
    dropRetry: () => shelf.store.setState({ retryDraft: null, draft: '', attachments: [], docs: [] }),
  }
}
