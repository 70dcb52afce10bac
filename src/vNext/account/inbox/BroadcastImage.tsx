import { ImageOff } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Skeleton } from '../../shell/kit/ui'
import { type BroadcastKind, useBroadcastImageSource } from './useBroadcastImageSource'
import './broadcastImage.css'

interface BroadcastImageProps {
  readonly kind: BroadcastKind
  readonly id: string
  /** Null where there is no picture. */
  readonly url: string | null
  /** Asks as an administrator, who also sees what was taken back. */
  readonly admin?: boolean
  readonly size?: 'full' | 'thumb'
  readonly alt?: string | null
}

/** The picture of an announcement or a notice. */
export function BroadcastImage({ kind, id, url, admin, size = 'full', alt }: BroadcastImageProps) {
  const { t } = useI18n()
  const { src, failed, retry } = useBroadcastImageSource(kind, id, url, { admin })
  if (!url) return null

  const isThumb = size === 'thumb'
  if (failed) {
    const text = t('配图没加载出来，点这里重试')
    return (
      <button
        type="button"
        className={isThumb ? 'qc-picture-thumb' : 'qc-picture-failed'}
        {...(isThumb && { title: text, 'aria-label': text })}
        onClick={retry}
      >
        <ImageOff size={18} className="qc-icon" />
        {!isThumb && text}
      </button>
    )
  }
  if (isThumb) {
    if (!src) return <Skeleton width={56} height={56} radius={8} />
    return <img className="qc-picture-thumb" src={src} alt={alt || t('配图')} />
  }
  return (
    <figure className="qc-picture">
      {src ? <img src={src} alt={alt || t('配图')} /> : <Skeleton height={140} radius={12} />}
    </figure>
  )
}
