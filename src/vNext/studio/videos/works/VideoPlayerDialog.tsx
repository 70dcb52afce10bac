import type { VideoItem } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime, formatMoney } from '../../../shell/kit/format'
import type { RelayTtl } from '../../works/retention'
import { useWorkSource } from '../../works/useMediaSource'
import type { VideoWorks } from './useVideoWorks'
import { VideoPlayer } from './VideoPlayer'
import { WorkTools } from './WorkTools'

interface VideoPlayerDialogProps {
  readonly work: VideoItem
  readonly ttl: RelayTtl
  readonly works: VideoWorks
  readonly onClose: () => void
}

/** Plays a finished video. */
export function VideoPlayerDialog({ work, ttl, works, onClose }: VideoPlayerDialogProps) {
  const { t } = useI18n()
  const source = useWorkSource(work)
  const facts = [
    formatDateTime(work.createdAt),
    formatMoney(work.costMicrounits),
    ttl.kind === 'synced' && t('已同步，{remain}', { remain: ttl.remain }),
    ttl.kind === 'staged' && ttl.text,
  ]
  return (
    <VideoPlayer label={t('播放视频')} source={source} onClose={onClose}>
      <p>{work.prompt}</p>
      <small>{facts.filter(Boolean).join(' · ')}</small>
      <WorkTools work={work} ttl={ttl} works={works} />
    </VideoPlayer>
  )
}
