import { useState } from 'react'
import type { FrozenConversation } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { toApiError, writeFailure } from '../../../../core/errors'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { isInDoubt, readAgainInDoubt } from '../../../../shell/kit/data/doubt'
import { useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import { useLocalChanges } from '../../../../shell/kit/data/useLocalChanges'
import { Card, type Column, DataTable, Loaded, Skeleton, useNarrow, useToast } from '../../../../shell/kit/ui'
import { chineseTime } from '../localTime'

const TITLE = '熔断台：被冻结的会话（连续命中拦截词自动冻结；解冻前用户不能继续该会话）'

const idOf = ({ conversationId }: FrozenConversation) => conversationId

const COLUMNS: readonly Column<FrozenConversation>[] = [
  { id: 'title', label: '会话', place: 'title', cell: ({ title }) => <b className="qc-rp-name">{title}</b> },
  {
    id: 'user',
    label: 'act.thUser',
    place: 'sub',
    cell: ({ userDisplayName, userEmail, userId }) => (
      <span className="qc-rp-name">{userDisplayName || userEmail || userId}</span>
    ),
  },
  {
    id: 'card',
    label: '角色/剧本',
    cell: ({ characterName }) => <span className="qc-rp-name">{characterName ?? <CardGone />}</span>,
  },
  { id: 'strikes', label: '连击', numeric: true, cell: ({ strikes }) => strikes },
  {
    id: 'frozenAt',
    label: '冻结时间',
    place: 'sub',
    cell: ({ frozenAt }) => <span className="qc-num">{chineseTime(frozenAt)}</span>,
  },
]

function CardGone() {
  return useI18n().t('（卡已删）')
}

/** Read beside the figures, not after them. */
export function useFrozenConversations() {
  const api = useApi()
  return useAsyncResource(() => api.admin.roleplayFrozenConversations(), [api], { keepDataOnError: true })
}

interface FrozenConversationsPanelProps {
  readonly read: ReturnType<typeof useFrozenConversations>
  /** What the figures say: a list that is not read yet, or could not be, is then no empty one. */
  readonly isAnyFrozen: boolean
  readonly onChanged: () => void
}

/** Conversations that the fuse has stopped; their users cannot go on until somebody lets them. */
export function FrozenConversationsPanel({ read, isAnyFrozen, onChanged }: FrozenConversationsPanelProps) {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  const [frozen = [], change] = useLocalChanges(read.data)
  const unfreeze = useUnfreeze(id => {
    change(known => known.filter(({ conversationId }) => conversationId !== id))
    read.reload()
    onChanged()
  })

  if (read.data === undefined ? !isAnyFrozen : frozen.length === 0) return null
  return (
    <Card flush className="qc-admin-list qc-rp-rows qc-rp-frozen" title={t(TITLE)}>
      <Loaded state={read} skeleton={<Skeleton height={80} />} noticeAlign="flush">
        {() => (
          <DataTable
            label={t(isNarrow ? '被冻结的会话（卡片）' : TITLE)}
            rows={frozen}
            idOf={idOf}
            columns={COLUMNS}
            actions={({ conversationId }) => [
              {
                label: t('解冻'),
                busy: unfreeze.running.includes(conversationId),
                onSelect: () => void unfreeze.run(conversationId),
              },
            ]}
          />
        )}
      </Loaded>
      <p className="qc-admin-note">
        {t(
          '会话正文去「内容监控 → 会话查看器」查；被自动下架的卡在内容库人工重新上架（熔断不自动恢复内容）。',
        )}
      </p>
    </Card>
  )
}

/** Several at once: nobody waits for the row above. */
function useUnfreeze(onDone: (conversationId: string) => void) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [running, setRunning] = useState<readonly string[]>([])
  const run = async (conversationId: string) => {
    setRunning(ids => [...ids, conversationId])
    try {
      await api.admin.unfreezeRoleplayConversation(conversationId)
      toast(t('已解冻'))
      onDone(conversationId)
    } catch (failure) {
      const error = toApiError(failure)
      if (isInDoubt(error)) readAgainInDoubt()
      toast(writeFailure(error, true).message)
    } finally {
      setRunning(ids => ids.filter(id => id !== conversationId))
    }
  }
  return { running, run }
}
