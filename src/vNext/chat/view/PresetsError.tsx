/*
 * Warns that refreshing the scenes and commands failed while the ones loaded before stay in use,
 * and offers a retry.
 */
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Banner } from '../../shell/kit/ui'
import { useChat, useChatActions } from '../state/chatState'

export function PresetsError() {
  const { t } = useI18n()
  const error = useChat(state => state.presetsRefreshError)
  // When the whole start fails, that is told already.
  const isStarted = useChat(state => state.conversationsLoad === 'ready')
  const { retryPresets } = useChatActions()
  // Both conditions are needed: an error during a failed start is held back here and shows only
  // once the conversations are ready.
  if (!error || !isStarted) return null
  return (
    <div className="qc-chat-notice">
      <Banner
        tone="warn"
        action={
          <button type="button" className="is-action" onClick={retryPresets}>
            {t('重试')}
          </button>
        }
      >
        {t('场景与指令刷新失败，显示上次成功加载的内容')}
        {t('（{note}）', { note: error.message })}
      </Banner>
    </div>
  )
}
