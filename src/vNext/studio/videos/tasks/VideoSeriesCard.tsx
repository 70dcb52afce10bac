import type { ComposeTask } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { isTaskRunning } from '../../../core/taskStatus'
import { Button, Spinner } from '../../../shell/kit/ui'
import { type MissingShot, type ShotTask, withMissingShots } from './seriesShots'
import type { FilmedSeries } from './useFilmedSeries'

/** The labels are text keys. */
const RUNNING = { label: '生成中', className: undefined }
const DONE = { label: '完成', className: 'is-done' }
const FAILED = { label: '失败', className: 'is-failed' }
const MISSING = { label: '未拍', className: undefined }

function stateOf(shot: ShotTask | MissingShot) {
  if (shot.status === 'missing') return MISSING
  if (isTaskRunning(shot)) return RUNNING
  return shot.status === 'failed' ? FAILED : DONE
}

interface VideoSeriesCardProps extends FilmedSeries {
  /** The latest film made of them. */
  readonly film: ComposeTask | undefined
  readonly onCompose: () => void
}

/** A series as a strip of film, one frame a shot. */
export function VideoSeriesCard({
  series,
  shots,
  planned,
  isPartial,
  film,
  onCompose,
}: VideoSeriesCardProps) {
  const { t } = useI18n()
  const done = shots.filter(({ status }) => status === 'succeeded').length
  const frames = isPartial ? shots : withMissingShots(shots, planned)
  return (
    <article className="qc-vid-series">
      <header>
        <small>{t('剧集')}</small>
        <h3>{t('《{title}》', { title: series.title })}</h3>
        <small>
          {isPartial ? t('镜头还没加载全') : t('{done}/{total} 镜完成', { done, total: frames.length })}
        </small>
        <Button small disabled={isPartial || done < 2 || (film && isTaskRunning(film))} onClick={onCompose}>
          {t('合成成片')}
        </Button>
      </header>
      <ol className="qc-vid-strip">
        {frames.map(shot => (
          <li key={shot.shotIndex} className={stateOf(shot).className}>
            {t('第 {n} 镜', { n: shot.shotIndex + 1 })}
            <span>
              {stateOf(shot) === RUNNING && <Spinner size={12} />}
              {t(stateOf(shot).label)}
            </span>
          </li>
        ))}
      </ol>
      {film && <FilmState film={film} />}
    </article>
  )
}

function FilmState({ film }: { film: ComposeTask }) {
  const { t } = useI18n()
  switch (film.status) {
    case 'succeeded':
      return <p className="qc-hint">{t('已合成完整短片，见成片区')}</p>
    case 'failed':
      return (
        <p className="qc-error" role="alert">
          {t(film.errorMessage || '合成失败')}
        </p>
      )
    default:
      return (
        <p className="qc-hint" role="status">
          <Spinner size={13} />
          {t('正在合成完整短片…')}
        </p>
      )
  }
}
