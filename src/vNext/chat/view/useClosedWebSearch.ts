import { useEffect } from 'react'
import type { ChatItem } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useToast } from '../../shell/kit/ui'
import { useComposer, useComposerState } from '../composer/composerContext'
import { useChat } from '../state/chatState'

/** An older answer is no news: the platform may have opened its web search since. */
const NEWS_MS = 86_400_000

const isNewsOfClosing = ({ searchStatus, createdAt }: ChatItem): boolean =>
  searchStatus === 'unconfigured' && Date.now() - Date.parse(createdAt) < NEWS_MS

/** An answer that could not search tells that nobody can: the composer stops offering it. */
export function useClosedWebSearch(): void {
  const { t } = useI18n()
  const toast = useToast()
  const composer = useComposer()
  const isKnown = useComposerState(state => state.searchClosed)
  const isClosed = useChat(
    ({ items, itemsFromCache }) => !isKnown && !itemsFromCache && items.some(isNewsOfClosing),
  )
  useEffect(() => {
    if (!isClosed) return
    composer.closeWebSearch()
    toast(t('联网搜索暂未开通，已为本次对话关闭；开通前提问不会联网'))
  }, [isClosed, composer, toast, t])
}
