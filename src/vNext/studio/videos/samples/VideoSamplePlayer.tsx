import { useState } from 'react'
import type { VideoSample, VideoSampleMedium } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, SegmentedControl } from '../../../shell/kit/ui'
import { CopyPromptButton } from '../../shared/CopyPromptButton'
import { useMediaSource } from '../../works/useMediaSource'
import { videoRatioLabel } from '../rules/videoFrame'
import { VideoPlayer } from '../works/VideoPlayer'

type SamplePart = Exclude<VideoSampleMedium, 'poster'>

interface VideoSamplePlayerProps {
  readonly sample: VideoSample
  /** Puts its description and settings into the form. */
  readonly onTry: () => void
  readonly onClose: () => void
}

export function VideoSamplePlayer({ sample, onTry, onClose }: VideoSamplePlayerProps) {
  const { t } = useI18n()
  const [part, setPart] = useState<SamplePart>('video')
  const { id, title, mode, videoUrl, refUrl } = sample
  const source = useMediaSource(part === 'ref' ? refUrl : videoUrl, api => api.videos.sampleContent(id, part))
  const facts = [
    title,
    sample.modelDisplayName,
    t('{n} 秒', { n: sample.durationSeconds }),
    videoRatioLabel(sample.ratio),
  ]
  return (
    <VideoPlayer loop label={t('播放样片 {title}', { title })} source={source} onClose={onClose}>
      {mode === 'video_ref' && refUrl && (
        <SegmentedControl
          label={t('样片段落')}
          options={[
            { value: 'ref', label: t('上一段') },
            { value: 'video', label: t('续接成片') },
          ]}
          value={part}
          onChange={setPart}
        />
      )}
      <small>{facts.filter(Boolean).join(' · ')}</small>
      <p>{sample.prompt}</p>
      <div className="qc-vid-tools">
        <CopyPromptButton prompt={sample.prompt} />
        <Button small variant="primary" onClick={onTry}>
          {t('用这条描述')}
        </Button>
      </div>
    </VideoPlayer>
  )
}
