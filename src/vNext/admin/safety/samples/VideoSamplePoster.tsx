/*
 * Loads a sample's poster through the API and shows one of three things: a short text when there
 * is no poster or loading failed, a skeleton while it is awaited, then the thumbnail.
 */
import type { AdminVideoSample } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useApiBlobUrl } from '../../../shell/kit/device/useApiBlobUrl'
import { Skeleton } from '../../../shell/kit/ui'
import { PictureThumb } from '../../shared/PictureThumb'

export function VideoSamplePoster({ sample }: { readonly sample: AdminVideoSample }) {
  const { t } = useI18n()
  const { id, posterMime, updatedAt } = sample
  const hasPoster = Boolean(posterMime)
  const { src, ext, failed } = useApiBlobUrl(
    api => api.admin.videoSampleContent(id, 'poster'),
    // Another poster under the same id shows in the time of the last change.
    [id, updatedAt],
    { enabled: hasPoster },
  )
  // Asked before src: a load that is disabled or failed has no address to wait for, and the
  // skeleton would stay.
  if (!hasPoster || failed) return <span className="qc-sample-bare">{t('无封面')}</span>
  if (!src) return <Skeleton width={56} height={56} radius={8} />
  return <PictureThumb source={{ src, ext }} label={t('查看封面')} alt={t('封面缩略')} fileName={id} />
}
