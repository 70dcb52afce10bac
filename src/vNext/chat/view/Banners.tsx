import { useState } from 'react'
import { useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Banner, Spinner } from '../../shell/kit/ui'
import { LazyPart, lazyPart } from '../../shell/kit/ui/LazyPart'
import { LazyPartOffline } from '../../shell/kit/ui/LazyPartOffline'
import { useChatPageState } from '../state/chatPage'
import { useChat } from '../state/chatState'
import { readDocJobMarker } from './documents/docJobMarker'
import { WalletLink } from './WalletLink'

// The first message has no use for either.
const DocumentDesk = lazyPart(() => import('./documents/DocumentDesk'), 'DocumentDesk')
const NudgeBanner = lazyPart(() => import('./nudges/NudgeBanner'), 'NudgeBanner')

/** What the page has to say, above the composer. */
export function Banners() {
  const { t } = useI18n()
  const isCompacting = useChat(state => state.compacting)
  const userId = useSession().user?.id
  // Somebody waits for what was begun before the page was loaded.
  const [hasJob] = useState(() => userId !== undefined && readDocJobMarker(userId) !== null)
  const hasDocDraft = useChatPageState(state => state.docDraft !== null)
  return (
    <div className="qc-chat-banners">
      <BalanceBanner />
      <LazyPart
        source={DocumentDesk}
        ahead={!hasDocDraft && !hasJob}
        offline={retry => <LazyPartOffline onRetry={retry} />}
      />
      <LazyPart source={NudgeBanner} ahead />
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
