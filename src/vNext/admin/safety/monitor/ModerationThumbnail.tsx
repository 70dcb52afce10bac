import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useApiBlobUrl } from '../../../shell/kit/device/useApiBlobUrl'
import { Chip, Skeleton } from '../../../shell/kit/ui'
import { PictureThumb } from '../../shared/PictureThumb'

/** A picture that a user sent or received. */
export function ModerationThumbnail({ imageId }: { readonly imageId: string }) {
  const { t } = useI18n()
  const { src, ext, failed } = useApiBlobUrl(api => api.admin.moderationImage(imageId), [imageId])
  if (failed) return <Chip tone="neutral">{t('图已清理')}</Chip>
  if (!src) return <Skeleton width={56} height={56} radius={8} />
  return <PictureThumb source={{ src, ext }} label={t('查看原图')} alt={t('图片缩略')} fileName={imageId} />
}
