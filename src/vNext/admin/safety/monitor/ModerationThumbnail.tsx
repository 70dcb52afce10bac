import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useApiBlobUrl } from '../../../shell/device/useApiBlobUrl'
import { Chip, Skeleton } from '../../../shell/ui'
import './moderationThumbnail.css'

/** A picture that a user sent or received; pressed, it shows in a tab of its own. */
export function ModerationThumbnail({ imageId }: { readonly imageId: string }) {
  const { t } = useI18n()
  const { src, ext, failed } = useApiBlobUrl(api => api.admin.moderationImage(imageId), [imageId])
  if (failed) return <Chip tone="neutral">{t('图已清理')}</Chip>
  if (!src) return <Skeleton width={56} height={56} radius={8} />
  // An SVG of a stranger must not open in this application's name.
  const target =
    ext === 'svg' ? { download: `${imageId}.svg` } : { target: '_blank', rel: 'noopener noreferrer' }
  return (
    <a className="qc-moderated-shot" href={src} aria-label={t('查看原图')} title={t('查看原图')} {...target}>
      <img src={src} alt={t('图片缩略')} />
    </a>
  )
}
