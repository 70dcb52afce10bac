import type { ChatItem } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import type { ComposerShelf } from './composerShelf'
import { holdsInput, isComposerBusy } from './composerState'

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
    if (!isIdle || !item.serverId) return
    if (holdsInput(state)) shelf.store.setState({ replacement: item })
    else takeBack(item.serverId)
  }

  function takeBack(serverId: string): void {
    const { items } = chat.store.getState()
    const question = items.find(
      item => item.serverId === serverId && item.role === 'user' && item.status === 'failed',
    )
    if (!question) {
      shelf.store.setState({ replacement: null })
      return
    }
    const { requestId, content, images = [], files = [] } = question
    if (!requestId || question.imagesOmitted) {
      toast(translate('请先刷新对话，再恢复这条失败提问'))
      chat.actions.reload()
      return
    }
    shelf.store.setState({
      draft: content,
      attachments: [],
      docs: [],
      replacement: null,
      retryDraft: {
        messageId: serverId,
        expectedRequestId: requestId,
        images: images.map((image, index) => ({ item: image, index })),
        files: files.map((file, index) => ({ item: file, index })),
      },
    })
    focus()
  }

  return {
    restoreFailedQuestion,
    confirmReplacement() {
      const serverId = shelf.store.getState().replacement?.serverId
      if (serverId) takeBack(serverId)
    },
    cancelReplacement: () => shelf.store.setState({ replacement: null }),
    dropRetry: () => shelf.store.setState({ retryDraft: null, draft: '', attachments: [], docs: [] }),
  }
}
