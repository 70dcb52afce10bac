import { WifiOff } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, StateBlock } from '../kit/ui'
import { BarePage } from './BarePage'

interface PageOfflineProps {
  readonly onRetry: () => void
}

/** Stands for a page that was opened without a network. Nothing in it may be a part that is still to come. */
export function PageOffline({ onRetry }: PageOfflineProps) {
  return (
    <BarePage>
      <OfflineNotice onRetry={onRetry} />
    </BarePage>
  )
}

export function OfflineNotice({ onRetry }: PageOfflineProps) {
  const { t } = useI18n()
  return (
    <StateBlock
      page
      icon={<WifiOff size={24} className="qc-icon" />}
      title={t('加载失败')}
      hint={t('网络没连上，检查一下网络（或正在使用的代理/加速器）后重试。')}
      action={
        <Button variant="ghost" small onClick={onRetry}>
          {t('重试')}
        </Button>
      }
    />
  )
}
