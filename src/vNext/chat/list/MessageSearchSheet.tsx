import { Search, SearchX, WifiOff } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { SearchHit } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../shell/kit/format'
import { SegmentedControl, Sheet, Spinner, StateBlock, TextInput } from '../../shell/kit/ui'
import { markdownToPlainText } from '../markdown/plainText'
import { useChat, useChatActions } from '../state/chatState'

interface MessageSearchSheetProps {
  readonly open: boolean
  readonly onClose: () => void
}

/** Finds messages by their words, in this conversation or in all of them. */
export function MessageSearchSheet({ open, onClose }: MessageSearchSheetProps) {
  const { t } = useI18n()
  const conversationId = useChat(state => state.conversation?.id ?? null)
  return (
    <Sheet open={open} onClose={onClose} title={t('搜索消息')}>
      <MessageSearch key={conversationId} conversationId={conversationId} onClose={onClose} />
    </Sheet>
  )
}

type SearchScope = 'current' | 'all'

interface MessageSearchProps {
  readonly conversationId: string | null
  readonly onClose: () => void
}

/** Lives while the sheet is open over one conversation. */
function MessageSearch({ conversationId, onClose }: MessageSearchProps) {
  const { t } = useI18n()
  const { locateSearchHit } = useChatActions()
  const [scope, setScope] = useState<SearchScope>(conversationId ? 'current' : 'all')
  const [query, setQuery] = useState('')
  const { phase, hits } = useMessageSearch(query, scope === 'current' ? conversationId : null)
  const field = useRef<HTMLInputElement>(null)
  useEffect(() => field.current?.focus(), [])

  const pick = (hit: SearchHit) => {
    onClose()
    locateSearchHit(hit.conversationId, hit.messageId)
  }
  return (
    <div className="qc-msearch">
      <SegmentedControl
        block
        label={t('搜索范围')}
        options={[
          { value: 'current', label: t('当前对话'), disabled: !conversationId },
          { value: 'all', label: t('全部对话') },
        ]}
        value={scope}
        onChange={setScope}
      />
      <div className="qc-inputbox">
        {phase === 'searching' ? (
          <span className="qc-icon qc-msearch-wait">
            <Spinner size={16} />
          </span>
        ) : (
          <Search size={16} className="qc-icon" />
        )}
        <TextInput
          ref={field}
          value={query}
          onChange={setQuery}
          placeholder={t(scope === 'current' ? '在当前对话中搜索…' : '在全部对话中搜索…')}
          aria-label={t('搜索消息')}
        />
      </div>
      {phase === 'failed' && (
        <StateBlock
          icon={<WifiOff size={24} className="qc-icon" />}
          title={t('搜索暂时不可用')}
          hint={t('请检查网络后重试，或稍后再来')}
        />
      )}
      {phase === 'found' && hits.length === 0 && (
        <StateBlock
          icon={<SearchX size={24} className="qc-icon" />}
          title={t('没有找到相关消息')}
          hint={t('换个关键词试试')}
        />
      )}
      {hits.length > 0 && (
        <ul className="qc-msearch-hits" aria-label={t('搜索结果')}>
          {hits.map(hit => (
            <li key={hit.messageId}>
              <button type="button" onClick={() => pick(hit)}>
                <span className="qc-conv-line">
                  <b>{t(hit.role === 'user' ? '问' : '答')}</b>
                  <span className="qc-ellipsis">{scope === 'all' && hit.conversationTitle}</span>
                  <time className="qc-conv-time" dateTime={hit.createdAt}>
                    {formatDateTime(hit.createdAt)}
                  </time>
                </span>
                <span className="qc-msearch-snippet">{hit.snippet}</span>
              </button>
            </li>
          ))}
        </ul>
      )}
    </div>
  )
}

/** Without Markdown's marks, also those that lost their counterpart, unless that hides what was searched for. */
function withoutMarks(snippet: string, words: string): string {
  const text = markdownToPlainText(snippet.replaceAll('```', ' ')).replace(/`|(?<!\w)\*\*|\*\*(?!\w)/g, '')
  return text.toLowerCase().includes(words.toLowerCase()) ? text : snippet
}

const SEARCH_DELAY_MS = 300

interface SearchState {
  readonly phase: 'idle' | 'searching' | 'failed' | 'found'
  /** Those of the search before stay until the new ones are there. */
  readonly hits: readonly SearchHit[]
}

const NO_SEARCH: SearchState = { phase: 'idle', hits: [] }

/** Searches once the typing rests; an answer to an older question is dropped. */
function useMessageSearch(query: string, conversationId: string | null): SearchState {
  const api = useApi()
  const [state, setState] = useState(NO_SEARCH)
  const words = query.trim()
  useEffect(() => {
    if (!words) {
      setState(NO_SEARCH)
      return
    }
    let isLatest = true
    const settle = (next: SearchState) => {
      if (isLatest) setState(next)
    }
    setState(({ hits }) => ({ phase: 'searching', hits }))
    const timer = setTimeout(() => {
      api.conversations.search(words, conversationId ?? undefined).then(
        found => {
          const hits = found.map(hit => ({ ...hit, snippet: withoutMarks(hit.snippet, words) }))
          settle({ phase: 'found', hits })
        },
        () => settle({ phase: 'failed', hits: [] }),
      )
    }, SEARCH_DELAY_MS)
    return () => {
      isLatest = false
      clearTimeout(timer)
    }
  }, [api, words, conversationId])
  return state
}
