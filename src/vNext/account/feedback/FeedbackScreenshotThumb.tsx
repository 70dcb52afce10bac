import { ImageOff } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useApiBlobUrl } from '../../shell/kit/device/useApiBlobUrl'
import { Button, Skeleton } from '../../shell/kit/ui'

export function FeedbackScreenshotThumb({ feedbackId }: { readonly feedbackId: string }) {
  const { t } = useI18n()
  const { src, failed, retry } = useApiBlobUrl(api => api.feedback.screenshot(feedbackId), [feedbackId])
  if (failed) {
    return (
      <Button small variant="ghost" className="qc-feedback-retry" onClick={retry}>
        <ImageOff size={15} className="qc-icon" />
        {t('截图加载失败，重试')}
      </Button>
    )
  }
  if (!src) return <Skeleton width={96} height={96} radius={12} />
  return <img className="qc-feedback-shot" src={src} alt={t('反馈截图')} />
}
