import { ChevronDown, ChevronRight, MessagesSquare, SearchX } from 'lucide-react'
import { useDeferredValue, useMemo, useState } from 'react'
import type { Conversation } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useNow } from '../../shell/kit/data/useNow'
import { startOfToday } from '../../shell/kit/format'
import { BlockLoadError, Button, Skeleton, Spinner, StateBlock } from '../../shell/kit/ui'
import { useChat, useChatActions } from '../state/chatState'
import { ConversationRow } from './ConversationRow'
import { toggleInSet } from './listRules'
import {
  CONVERSATION_GROUP_LABELS,
  type ConversationGroup,
  groupConversationsByTime,
  readCollapsedConversationGroups,
  writeCollapsedConversationGroups,
} from './timeGroups'
import type { ConversationRows } from './useConversationRows'

/** More than fit on a screen. */
const FIRST_ROWS = 60

interface ConversationGroupsProps {
  readonly rows: ConversationRows
  readonly workbench: boolean
  /** Rows name their model in place of the last message. */
  readonly showsModels: boolean
  readonly activeLive: boolean
}

export function ConversationGroups({ rows, workbench, showsModels, activeLive }: ConversationGroupsProps) {
  const { t } = useI18n()
  const activeId = useChat(state => state.conversation?.id)
  const models = useChat(state => state.models)
  const [collapsed, setCollapsed] = useState<ReadonlySet<string>>(
    () => new Set(readCollapsedConversationGroups()),
  )
  const { listed, selected, unfolded } = rows
  // A list that is open at midnight moves on with the day.
  const today = useNow(60_000, startOfToday)
  const groups = useMemo(
    () => (workbench ? groupConversationsByTime(listed, today) : []),
    [workbench, listed, today],
  )
  const modelNames = useMemo(() => new Map(models.map(({ id, displayName }) => [id, displayName])), [models])

  const row = (conversation: Conversation) => {
    const { id, model } = conversation
    const isUnfolded = unfolded?.id === id
    return (
      <ConversationRow
        key={id}
        conversation={conversation}
        modelName={showsModels ? (modelNames.get(model) ?? model) : null}
        showsDemo={workbench}
        isActive={id === activeId}
        isLive={activeLive && id === activeId}
        isPicked={selected ? selected.has(id) : null}
        unfolded={isUnfolded && !selected ? (unfolded.isArmed ? 'armed' : 'actions') : null}
        isRenaming={rows.renamingId === id}
        isBusy={rows.isBusy}
        actions={rows.actions}
      />
    )
  }

  const toggle = (key: string) => {
    const next = toggleInSet(collapsed, key)
    setCollapsed(next)
    writeCollapsedConversationGroups(next)
  }
  const areAllOpen = rows.query.trim() !== '' || selected !== null
  // The drawer opens with what is in sight; a thousand rows follow and let taps go first.
  let room = useDeferredValue(Number.POSITIVE_INFINITY, FIRST_ROWS)
  const draw = (conversations: readonly Conversation[]) => {
    const drawn = conversations.slice(0, room)
    room -= drawn.length
    return drawn.map(row)
  }

  return (
    <>
      <BatchProgress />
      <EmptyList isEmpty={listed.length === 0} />
      {!workbench && draw(listed)}
      {groups.map(group => {
        const isOpen = areAllOpen || !collapsed.has(group.key)
        return (
          <section key={group.key} aria-label={t(CONVERSATION_GROUP_LABELS[group.key])}>
            <GroupHeader group={group} isOpen={isOpen} onToggle={() => toggle(group.key)} />
            {isOpen && draw(group.conversations)}
          </section>
        )
      })}
      <MoreButton />
    </>
  )
}

interface GroupHeaderProps {
  readonly group: ConversationGroup
  readonly isOpen: boolean
  readonly onToggle: () => void
}

function GroupHeader({ group, isOpen, onToggle }: GroupHeaderProps) {
  const { t } = useI18n()
  const Chevron = isOpen ? ChevronDown : ChevronRight
  const count = group.conversations.length
  return (
    <button type="button" className="qc-conv-group" aria-expanded={isOpen} onClick={onToggle}>
      <Chevron size={13} className="qc-icon" />
      <span>{t(CONVERSATION_GROUP_LABELS[group.key])}</span>
      <span role="img" aria-label={t('{n} 个会话', { n: count })}>
        {count}
      </span>
    </button>
  )
}

function BatchProgress() {
  const { t } = useI18n()
  const progress = useChat(state => state.batchDeletingConversations)
  return (
    progress && (
      <p className="qc-conv-progress" role="status">
        <Spinner size={14} />
        {t('正在后台删除 {done}/{total} 个会话…', { done: progress.done, total: progress.total })}
      </p>
    )
  )
}

function EmptyList({ isEmpty }: { isEmpty: boolean }) {
  const { t } = useI18n()
  const hasAny = useChat(state => state.conversations.length > 0)
  const load = useChat(state => state.conversationsLoad)
  const hasMore = useChat(state => state.conversationsHasMore)
  if (!isEmpty) return null
  if (!hasAny) {
    if (load === 'loading') return <RowsSkeleton />
    // Why, and another try, stand beside the list, where the messages would be.
    if (load === 'failed') return <BlockLoadError />
    return (
      <StateBlock
        icon={<MessagesSquare size={24} className="qc-icon" />}
        title={t('还没有会话')}
        hint={t('发出第一条消息后会自动创建')}
      />
    )
  }
  return (
    <StateBlock
      icon={<SearchX size={24} className="qc-icon" />}
      title={t('没有匹配的会话')}
      hint={t(hasMore ? '这里只搜已加载的会话，点下方「加载更多会话」再找找' : '换个关键词试试')}
    />
  )
}

const SKELETON_ROWS = ['64%', '48%', '72%', '56%', '40%'] as const

function RowsSkeleton() {
  const { t } = useI18n()
  return (
    <div role="status" aria-label={t('加载中')}>
      {SKELETON_ROWS.map(width => (
        <div key={width} className="qc-conv-wait">
          <Skeleton width={width} height={14} />
          <Skeleton width={92} height={11} />
        </div>
      ))}
    </div>
  )
}

function MoreButton() {
  const { t } = useI18n()
  const hasMore = useChat(state => state.conversationsHasMore)
  const isLoading = useChat(state => state.loadingMoreConversations)
  const { loadMoreConversations } = useChatActions()
  return (
    hasMore && (
      <Button block small variant="text" disabled={isLoading} onClick={loadMoreConversations}>
        {t(isLoading ? '加载中…' : '加载更多会话')}
      </Button>
    )
  )
}
