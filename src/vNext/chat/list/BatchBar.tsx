import { useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, ConfirmDialog } from '../../shell/kit/ui'
import { useChat, useChatActions } from '../state/chatState'
import { type BatchTargets, batchTargets, toggleAllInSet } from './listRules'
import type { ConversationRows } from './useConversationRows'

/** What can be done with several chosen conversations. */
export function BatchBar({ rows }: { rows: ConversationRows }) {
  const { t } = useI18n()
  const activeId = useChat(state => state.conversation?.id)
  const isDeleting = useChat(state => state.batchDeletingConversations !== null)
  const { deleteConversations } = useChatActions()
  const [asked, setAsked] = useState<BatchTargets | null>(null)
  const { listed, selected, setSelected, stopSelecting } = rows
  if (!selected) return null

  const ids = listed.map(({ id }) => id)
  const areAllSelected = ids.length > 0 && ids.every(id => selected.has(id))
  const remove = () => {
    if (!asked) return
    setAsked(null)
    void deleteConversations(asked.targets)
    stopSelecting()
  }
  return (
    <div className="qc-conv-batch" role="toolbar" aria-label={t('批量管理')}>
      <span role="status">{t('已选 {n} 个', { n: selected.size })}</span>
      <Button
        small
        variant="text"
        disabled={ids.length === 0}
        onClick={() => setSelected(toggleAllInSet(selected, ids))}
      >
        {t(areAllSelected ? '取消全选' : '全选')}
      </Button>
      <Button
        small
        variant="text-danger"
        disabled={selected.size === 0 || isDeleting}
        onClick={() => setAsked(batchTargets(listed, selected, activeId))}
      >
        {t('删除所选')}
      </Button>
      <Button small variant="text" onClick={stopSelecting}>
        {t('取消')}
      </Button>
      <ConfirmDialog
        open={asked !== null}
        title={t('删除所选 {n} 个会话？', { n: asked?.targets.length ?? 0 })}
        message={
          t('这 {n} 个会话及其全部消息会被永久删除，不可恢复（已产生的费用与账单不受影响）。', {
            n: asked?.targets.length ?? 0,
          }) +
          t('删除在后台进行，你可以接着做别的。') +
          (asked?.hitsActive ? t('其中包含你正在聊的这个会话，删到它时会回到空白对话。') : '')
        }
        confirmText="删除所选"
        danger
        onConfirm={remove}
        onCancel={() => setAsked(null)}
      />
    </div>
  )
}
