import { useApi } from '../../../../core/contexts'
import { API_ERROR_CODES, isApiError } from '../../../../core/errors'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../../shell/kit/data/useAsyncResource'
import { Loaded, Skeleton, StateBlock } from '../../../../shell/kit/ui'
import { useGrowingCount } from '../useGrowingCount'
import { ModeratedMessageView } from './ModeratedMessageView'

/** A conversation may have two thousand messages; so many are drawn in one go. */
const PORTION = 60

/** A conversation in full, oldest message first. */
export function ConversationText({ conversationId }: { readonly conversationId: string }) {
  const { t } = useI18n()
  const { admin } = useApi()
  const state = useAsyncResource(() => admin.moderationConversation(conversationId), [admin, conversationId])
  const drawnCount = useGrowingCount(state.data?.messages.length ?? 0, PORTION)

  if (isApiError(state.error) && state.error.code === API_ERROR_CODES.NOT_FOUND) {
    return (
      <StateBlock
        title={t('会话已被用户删除')}
        hint={t('聊天原文随会话删除而消失；该用户的发言底账仍在流水里（用「只看此人」筛出）')}
      />
    )
  }
  return (
    <Loaded state={state} skeleton={<Skeleton height={240} radius={12} />}>
      {({ messagesTruncated, messages }) => (
        <>
          {messagesTruncated && (
            <p className="qc-userlog-note">
              {t(
                '会话超长：仅显示最新 2000 条，更早的消息未列出（发言底账在流水里仍可用「只看此人」筛出）。',
              )}
            </p>
          )}
          {messages.length === 0 && <StateBlock title={t('会话里还没有消息')} />}
          {messages.slice(0, drawnCount).map(message => (
            <ModeratedMessageView key={message.id} message={message} />
          ))}
        </>
      )}
    </Loaded>
  )
}
