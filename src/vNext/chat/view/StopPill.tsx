import { useI18n } from '../../core/i18n/LanguageProvider'
import { useChatActions } from '../state/chatState'

/** Over the end of the messages while an answer is on its way. */
export function StopPill() {
  const { t } = useI18n()
  const { stop } = useChatActions()
  return (
    <button type="button" className="qc-stop" onClick={stop}>
      <i />
      {t('停止生成')}
    </button>
  )
}
