import { useMemo, useState } from 'react'
import { useSession } from '../../core/contexts'
import { cutText } from '../../core/cutText'
import { setFeedbackPrefill } from '../../core/flags/handoffs'
import { translate } from '../../core/i18n/translate'
import { copyToClipboard } from '../../shell/kit/device/clipboard'
import { navigateTo } from '../../shell/kit/routing/route'
import { useToast } from '../../shell/kit/ui'
import { useComposer } from '../composer/composerContext'
import type { MessageActions } from '../message/messageActions'
import { findModel } from '../rules/activeModel'
import { readableText } from '../rules/readableText'
import { useChatPage } from '../state/chatPage'
import { useChatActions, useChatSnapshot } from '../state/chatState'

const EXCERPT_CHARS = 300

/** The message that was tapped last: the first tap shows its tools, the second hides them. */
export interface ChosenToolbar {
  readonly id: string
  readonly isOpen: boolean
}

/** What the messages' own controls do, and whose tools are shown. */
export function useMessageTools(): {
  readonly tools: MessageActions
  readonly toolbar: ChosenToolbar | null
} {
  const page = useChatPage()
  const composer = useComposer()
  const chat = useChatSnapshot()
  const actions = useChatActions()
  const toast = useToast()
  const userId = useSession().user?.id
  const [toolbar, setToolbar] = useState<ChosenToolbar | null>(null)

  const tools = useMemo(
    (): MessageActions => ({
      retry: ({ id }) => actions.retry(id),
      compactAndRetry: ({ id }) => actions.compactAndRetry(id),
      regenerate: item => actions.regenerate(item),
      edit(item) {
        const isUnanswered = item.role === 'user' && (item.status === 'failed' || !item.serverId)
        if (isUnanswered) composer.restoreFailedQuestion(item)
        else page.openFor(item, 'edit')
      },
      async copy(item) {
        const isCopied = await copyToClipboard(readableText(item))
        if (!isCopied) toast(translate('复制失败，请长按选择文本'))
        return isCopied
      },
      feedback(item) {
        const answer = readableText(item).trim()
        const excerpt = cutText(answer, EXCERPT_CHARS) + (answer.length > EXCERPT_CHARS ? '…' : '')
        const text = translate(
          '【关于一条 AI 回答的反馈】\n模型：{model}\n回答摘录：{excerpt}\n\n我的反馈：',
          {
            model: findModel(chat(), item.model)?.displayName ?? item.model ?? '',
            excerpt,
          },
        )
        if (userId) setFeedbackPrefill(userId, text)
        navigateTo('/feedback', { from: 'chat' })
      },
      remove: item => void actions.deleteMessage(item),
      toggleToolbar: ({ id }) =>
        setToolbar(chosen => ({ id, isOpen: chosen?.id === id ? !chosen.isOpen : true })),
      openActions: item => page.openFor(item, 'actions'),
    }),
    [page, composer, chat, actions, toast, userId],
  )
  return { tools, toolbar }
}
