import { ImageOff } from 'lucide-react'
import type { CSSProperties } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button } from '../../shell/kit/ui'
import './imageFrame.css'

/** "1024x768" as a style writes the shape of a box. */
export function sizeToAspectRatio(size: string): string {
  const [width = 0, height = 0] = size.split('x').map(Number)
  return width > 0 && height > 0 ? `${width} / ${height}` : '1 / 1'
}

interface ImageFrameProps {
  readonly size: string
  readonly alt: string
  readonly src: string | null
  readonly failed?: boolean
  readonly onRetry?: () => void
  readonly onOpen?: () => void
}

/** Holds the place of a picture until it is there, and says when it does not come. */
export function ImageFrame({ size, alt, src, failed = false, onRetry, onOpen }: ImageFrameProps) {
  const { t } = useI18n()
  const style = { '--shape': sizeToAspectRatio(size) } as CSSProperties
  if (failed) {
    return (
      <div className="qc-imgframe is-failed" style={style}>
        <ImageOff size={20} className="qc-icon" />
        <span>{t('图片没能加载出来')}</span>
        {onRetry && (
          <Button small variant="ghost" onClick={onRetry}>
            {t('重试')}
          </Button>
        )}
      </div>
    )
  }
  const picture = src ? (
    <img src={src} alt={alt} loading="lazy" decoding="async" />
  ) : (
    <span className="qc-skeleton" />
  )
  if (!onOpen) {
    return (
      <div className="qc-imgframe" style={style}>
        {picture}
      </div>
    )
  }
  return (
    <button type="button" className="qc-imgframe" style={style} aria-label={alt} onClick={onOpen}>
      {picture}
    </button>
  )
}
