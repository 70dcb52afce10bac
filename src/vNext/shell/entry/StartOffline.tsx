import { currentLanguage } from '../../core/i18n/translate'
import './RootErrorBoundary.css'

// The dictionaries may be what is missing.
const TEXTS = {
  zh: { notice: '网络没连上，检查一下网络（或正在使用的代理/加速器）后重试。', retry: '重试' },
  en: {
    notice: 'No network connection. Check your network (or any proxy/VPN in use) and retry.',
    retry: 'Retry',
  },
} as const

/** Stands in for the whole application when the network went away before it had arrived. */
export function StartOffline({ onRetry }: { readonly onRetry: () => void }) {
  const { notice, retry } = TEXTS[currentLanguage()]
  return (
    <main className="qc-root-error" role="alert">
      <p>{notice}</p>
      <button type="button" onClick={onRetry}>
        {retry}
      </button>
    </main>
  )
}
