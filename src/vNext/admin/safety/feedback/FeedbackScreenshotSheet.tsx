import type { AdminFeedbackItem } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useApiBlobUrl } from '../../../shell/kit/device/useApiBlobUrl'
import { Button, Sheet, Skeleton } from '../../../shell/kit/ui'
import './attachments.css'

interface FeedbackAttachmentProps {
  readonly item: AdminFeedbackItem
  readonly open: boolean
  readonly onClose: () => void
}

export function FeedbackScreenshotSheet({ item: { id }, open, onClose }: FeedbackAttachmentProps) {
  const { t } = useI18n()
  const { src, failed, retry } = useApiBlobUrl(api => api.admin.feedbackScreenshot(id), [id])
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('反馈截图')}
      footnote={t('用户提交时附带；保留一个月，到期只删图片本身，反馈正文永久保留')}
    >
      {failed ? (
        <div className="qc-attachment-failed" role="alert">
          {t('截图加载失败')}
          <Button variant="ghost" small onClick={retry}>
            {t('重试')}
          </Button>
        </div>
      ) : src ? (
        <img className="qc-attachment-picture" src={src} alt={t('反馈截图')} />
      ) : (
        <Skeleton height={240} radius={12} />
      )}
    </Sheet>
  )
}
