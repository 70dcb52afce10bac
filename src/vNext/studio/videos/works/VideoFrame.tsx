import { Play } from 'lucide-react'
import { type CSSProperties, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { River } from '../../../shell/kit/ui'
import './videoFrame.css'

/** Width over height, from a size such as "16:9" or "1280x720"; 16 to 9 where it tells neither. */
export function aspectRatioOfSize(size: string | null | undefined): number {
  const [, width, height] = /^(\d+)[:x](\d+)$/.exec(size ?? '') ?? []
  const ratio = Number(width) / Number(height)
  return ratio > 0 && Number.isFinite(ratio) ? ratio : 16 / 9
}

interface VideoFrameProps {
  readonly size: string | null
  /** What the frame shows of the film; without it the river. */
  readonly poster?: string | null | undefined
  /** The film itself, where that costs nothing: its first moment shows. */
  readonly film?: string | null | undefined
  /** Makes a button of it. */
  readonly onOpen?: () => void
}

export function VideoFrame({ size, poster, film, onOpen }: VideoFrameProps) {
  const { t } = useI18n()
  const [isBroken, setIsBroken] = useState(false)
  const look = {
    className: 'qc-vid-frame',
    style: { '--r': aspectRatioOfSize(size) } as CSSProperties,
  }
  const content = (
    <>
      {isBroken || !(poster || film) ? (
        <River />
      ) : poster ? (
        <img src={poster} alt="" onError={() => setIsBroken(true)} />
      ) : (
        // Firefox would let the Tab key stop at the film as well as at its button.
        <video
          inert
          src={film ?? undefined}
          muted
          playsInline
          preload="metadata"
          onError={() => setIsBroken(true)}
        />
      )}
      <span className="qc-vid-play">
        <Play size={17} className="qc-icon" />
      </span>
    </>
  )
  if (!onOpen) return <span {...look}>{content}</span>
  return (
    <button type="button" {...look} aria-label={t('播放视频')} onClick={onOpen}>
      {content}
    </button>
  )
}
