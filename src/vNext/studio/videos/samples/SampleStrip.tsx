import { useState } from 'react'
import type { VideoSample } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Skeleton } from '../../../shell/kit/ui'
import { StudioGroup } from '../../shared/StudioGroup'
import { VideoSampleCard } from './VideoSampleCard'
import { VideoSamplePlayer } from './VideoSamplePlayer'
import './videoSamples.css'

interface SampleStripProps {
  /** Undefined while they load: their place holds the form below in its own. */
  readonly samples: readonly VideoSample[] | undefined
  /** Answers no when the user must ask a second time. */
  readonly onTry: (sample: VideoSample) => boolean
}

/** Samples to look at and to start from. */
export function SampleStrip({ samples, onTry }: SampleStripProps) {
  const { t } = useI18n()
  const [open, setOpen] = useState<VideoSample | null>(null)
  if (samples?.length === 0) return null
  return (
    <StudioGroup title={t('样片灵感')}>
      <div className="qc-vsg">
        {!samples && <Skeleton width={136} height={145} radius={12} />}
        {samples?.map(sample => (
          <VideoSampleCard key={sample.id} sample={sample} onOpen={() => setOpen(sample)} />
        ))}
      </div>
      {open && (
        <VideoSamplePlayer
          key={open.id}
          sample={open}
          onTry={() => onTry(open) && setOpen(null)}
          onClose={() => setOpen(null)}
        />
      )}
    </StudioGroup>
  )
}
