import { useRef } from 'react'
import type { VideoItem } from '../../../core/api/types'
import { formatDateTime } from '../../../shell/kit/format'
import { classes } from '../../../shell/kit/ui'
import { useNearView } from '../../../shell/kit/ui/table/useNearView'
import type { RelayTtl } from '../../works/retention'
import { TtlBadge } from '../../works/TtlBadge'
import type { VideoWorks } from './useVideoWorks'
import { aspectRatioOfSize, VideoFrame } from './VideoFrame'
import { WorkTools } from './WorkTools'

interface VideoWorkCardProps {
  readonly work: VideoItem
  readonly ttl: RelayTtl
  readonly works: VideoWorks
  readonly onOpen: () => void
}

export function VideoWorkCard({ work, ttl, works, onOpen }: VideoWorkCardProps) {
  const card = useRef<HTMLElement>(null)
  const { isNear } = useNearView(card, false)
  // Only films that came with the list show their first moment: a grid must not fetch videos.
  const film = isNear && work.url.startsWith('data:') ? work.url : null
  return (
    <article ref={card} className={classes('qc-vid-work', aspectRatioOfSize(work.size) <= 1 && 'is-upright')}>
      <VideoFrame size={work.size} film={film} onOpen={onOpen} />
      <div className="qc-vid-text">
        <p>{work.prompt}</p>
        <small>
          {formatDateTime(work.createdAt)}
          <TtlBadge ttl={ttl} />
        </small>
      </div>
      <WorkTools work={work} ttl={ttl} works={works} />
    </article>
  )
}
