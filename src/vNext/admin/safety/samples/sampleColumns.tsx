/*
 * Describes how one video sample is shown in the admin list, once as table columns and once as
 * card columns. The arrays are built when the module loads, where no hook can run, so labels are
 * plain text keys and cells that need translated words are small components. The mode and media
 * columns are the same objects in both lists. The publish state is drawn by PublishSwitch from the
 * whole sample.
 */
import type { AdminVideoSample, VideoSampleMode } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Chip, type Column, classes } from '../../../shell/kit/ui'
import { Breakable } from '../../shared/Breakable'
import { PublishSwitch } from './PublishSwitch'
import { ratioWord } from './sampleForm'
import { VideoSamplePoster } from './VideoSamplePoster'

/**
 * Checked with satisfies, so a mode added to VideoSampleMode is a type error here until it has a
 * label.
 */
const VIDEO_SAMPLE_MODE_LABELS = {
  text_to_video: '文生',
  video_ref: '续接',
} as const satisfies Record<VideoSampleMode, string>

const MODE: Column<AdminVideoSample> = {
  id: 'mode',
  label: '玩法',
  place: 'state',
  cell: ({ mode }) => <Mode mode={mode} />,
}

const MEDIA: Column<AdminVideoSample> = {
  id: 'media',
  label: '媒体',
  cell: sample => <Media sample={sample} />,
}

export const SAMPLE_COLUMNS: readonly Column<AdminVideoSample>[] = [
  {
    id: 'sample',
    label: '样品',
    cell: sample => (
      <div className="qc-sample">
        <VideoSamplePoster sample={sample} />
        <div>
          <b title={sample.title}>{sample.title}</b>
          <small title={sample.prompt}>{sample.prompt}</small>
        </div>
      </div>
    ),
  },
  {
    id: 'tier',
    label: 'aop.avsTier',
    wrap: true,
    // The id line is left out when modelId is null or empty, and the display name then stands
    // alone.
    cell: ({ modelDisplayName, modelId }) => (
      <>
        {modelDisplayName}
        {modelId && (
          <small className="qc-admin-code">
            <Breakable text={modelId} />
          </small>
        )}
      </>
    ),
  },
  MODE,
  { id: 'shape', label: '时长 · 比例', cell: sample => <Shape sample={sample} /> },
  MEDIA,
  { id: 'order', label: '排序', numeric: true, cell: ({ sortOrder }) => sortOrder },
  { id: 'status', label: '状态', cell: sample => <PublishSwitch sample={sample} /> },
]

/**
 * Cards carry less than the table: the poster, prompt, model id and sort order are left out.
 */
export const SAMPLE_CARD_COLUMNS: readonly Column<AdminVideoSample>[] = [
  { id: 'title', label: '样品', place: 'title', cell: ({ title }) => title },
  { id: 'tier', label: 'aop.avsTier', place: 'sub', cell: ({ modelDisplayName }) => modelDisplayName },
  { id: 'shape', label: '时长 · 比例', place: 'sub', cell: sample => <Shape sample={sample} /> },
  MODE,
  MEDIA,
  { id: 'status', label: '上架', cell: sample => <PublishSwitch sample={sample} /> },
]

// Columns are made once, their words in the language of the moment.

function Mode({ mode }: Pick<AdminVideoSample, 'mode'>) {
  return <Chip tone="neutral">{useI18n().t(VIDEO_SAMPLE_MODE_LABELS[mode])}</Chip>
}

interface SampleProps {
  readonly sample: AdminVideoSample
}

/**
 * Joins both facts into one string: 5 seconds with a null ratio reads "5 秒 · 自动".
 */
function Shape({ sample: { durationSeconds, ratio } }: SampleProps) {
  const { t } = useI18n()
  return `${t('{n} 秒', { n: durationSeconds })} · ${t(ratioWord(ratio))}`
}

/** Which media are there. */
function Media({ sample: { mode, videoMime, posterMime, refMime } }: SampleProps) {
  // The reference mark follows the mode, not the stored file: a text_to_video sample shows two
  // marks even if refMime is set.
  return (
    <span className="qc-sample-marks">
      <MediaPresenceMark ok={Boolean(videoMime)} label="aop.avsVideo" />
      <MediaPresenceMark ok={Boolean(posterMime)} label="封面" />
      {mode === 'video_ref' && <MediaPresenceMark ok={Boolean(refMime)} label="参考" />}
    </span>
  )
}

interface MediaPresenceMarkProps {
  readonly ok: boolean
  /** A text key. */
  readonly label: string
}

function MediaPresenceMark({ ok, label }: MediaPresenceMarkProps) {
  const { t } = useI18n()
  // Given both as tooltip and as text inside the mark, so that the state does not depend on the
  // is-there style alone.
  const state = t(ok ? '已上传' : '未上传')
  return (
    <span className={classes('qc-sample-mark', ok && 'is-there')} title={state}>
      {t(label)}
      <span className="qc-sr">{state}</span>
    </span>
  )
}
