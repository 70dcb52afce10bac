import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Banner } from './Banner'
import './LazyPartOffline.css'

/** For a sheet or dialog that was asked for without a network: a notice over the page, which stays usable. */
export function LazyPartOffline({ onRetry }: { readonly onRetry: () => void }) {
  const { t } = useI18n()
  const retry = (
    <button type="button" className="is-action" onClick={onRetry}>
      {t('重试')}
    </button>
  )
  return (
    <div className="qc-part-offline">
      <Banner tone="warn" action={retry}>
        {t('网络没连上，检查一下网络（或正在使用的代理/加速器）后重试。')}
      </Banner>
    </div>
  )
}
