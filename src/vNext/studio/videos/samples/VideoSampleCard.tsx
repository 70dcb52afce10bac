import { useRef } from 'react'
import type { VideoSample } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useNearView } from '../../../shell/kit/ui/table/useNearView'
import { useMediaSource } from '../../works/useMediaSource'
import { VideoFrame } from '../works/VideoFrame'

/** A sample by its poster, which is fetched when it comes into sight. */
export function VideoSampleCard({ sample, onOpen }: { sample: VideoSample; onOpen: () => void }) {
  const { t } = useI18n()
  const card = useRef<HTMLButtonElement>(null)
  const { isNear } = useNearView(card, false)
  const { id, posterUrl, videoUrl, title, modelDisplayName } = sample
  const poster = useMediaSource(posterUrl, api => api.videos.sampleContent(id, 'poster'), { enabled: isNear })
  const film = isNear && !posterUrl && videoUrl.startsWith('data:') ? videoUrl : null
  return (
    <button
      ref={card}
      type="button"
      aria-label={t('播放样片 {title}', { title: `${title} ${modelDisplayName}` })}
      onClick={onOpen}
    >
      <VideoFrame size="4:3" poster={poster.src} film={film} />
      <b className="qc-ellipsis">{title}</b>
      <span className="qc-ellipsis">{modelDisplayName}</span>
    </button>
  )
}
