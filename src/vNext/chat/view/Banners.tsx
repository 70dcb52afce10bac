import { useI18n } from '../../core/i18n/LanguageProvider'
import { Banner, Spinner } from '../../shell/kit/ui'
import { useChat, useChatActions } from '../state/chatState'
import { DocumentBanners } from './documents/DocumentBanners'
import { NudgeBanner } from './nudges/NudgeBanner'
import { WalletLink } from './WalletLink'

/** What the page has to say, above the composer. */
export function Banners() {
  const { t } = useI18n()
  const isCompacting = useChat(state => state.compacting)
  return (
    <div className="qc-chat-banners">
      <BalanceBanner />
      <DocumentBanners />
      <NudgeBanner />
      {isCompacting && (
        <p className="qc-chat-status" role="status">
          <Spinner size={14} />
          {t('正在压缩上下文，稍后自动继续…')}
        </p>
      )}
    </div>
  )
}

function BalanceBanner() {
  const error = useChat(state => state.banner)
  return (
    error && (
      <Banner tone="danger" action={<WalletLink />}>
        {error.message}
      </Banner>
    )
  )
}

/** Over the end of the messages while an answer is on its way. */
export function StopPill() {
  const { t } = useI18n()
  const isAnswering = useChat(state => state.phase !== 'idle' && !state.compacting)
  const { stop } = useChatActions()
  if (!isAnswering) return null
  return (
    <button type="button" className="qc-stop" onClick={stop}>
      <i />
      {t('停止生成')}
    </button>
  )
}
