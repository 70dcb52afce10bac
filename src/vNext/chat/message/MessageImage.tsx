import type { ImageRef } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useImageSource } from '../../shell/kit/device/useApiBlobUrl'

interface MessageImageProps {
  readonly image: ImageRef
  readonly index: number
}

/** A stored picture of a question. */
export function MessageImage({ image, index }: MessageImageProps) {
  const { t } = useI18n()
  const { src, failed } = useImageSource(image.id, image.dataUrl ?? image.url)
  if (failed) return <span className="qc-msg-noimage">{t('图片加载失败')}</span>
  if (!src) return <span className="qc-msg-noimage" aria-hidden="true" />
  return <img src={src} alt={t('图片 {n}', { n: index + 1 })} loading="lazy" />
}
