import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatBytes, formatEta } from '../format'
import { Button, classes } from '../ui'
import { HAS_FAST_MIRROR } from './addresses'
import { openFastMirrorDownload } from './openPage'
import { type UpdateProgressState, useUpdateStore } from './updateStore'
import '../ui/progress.css'
import './update.css'

interface UpdateProgressProps {
  /** The package's size as the manifest gives it, for downloads that do not say theirs. */
  readonly totalHint?: number | undefined
}

/** The running download of an update; nothing while none runs. */
export function UpdateProgress({ totalHint = 0 }: UpdateProgressProps) {
  const { t } = useI18n()
  const { installing, progress } = useUpdateStore()
  if (!installing) return null

  const total = progress?.total || totalHint
  const percent =
    progress && total > 0 ? Math.min(100, Math.floor((progress.bytes / total) * 100)) : undefined
  const eta = progress && secondsLeft(progress, total)
  return (
    <div className="qc-update-progress">
      <div
        className={classes('qc-genprog-bar', percent === undefined && 'is-indeterminate')}
        role="progressbar"
        aria-label={t('更新下载进度')}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={percent}
      >
        <i style={percent === undefined ? undefined : { transform: `scaleX(${percent / 100})` }} />
      </div>
      <p className="qc-update-line">
        {percent === undefined ? t('下载中…') : `${percent}%`}
        {eta !== null && ` · ${t('剩约 {eta}', { eta: formatEta(eta) })}`}
      </p>
      {progress && <p className="qc-update-line is-detail">{amountText(progress, total)}</p>}
      {HAS_FAST_MIRROR && progress?.slow && (
        <div className="qc-update-slow" role="status">
          <p>{t('当前更新线路较慢，可换国内高速节点，在浏览器直接下载安装包。')}</p>
          <Button variant="ghost" small onClick={() => void openFastMirrorDownload()}>
            {t('去高速节点下载')}
          </Button>
        </div>
      )}
    </div>
  )
}

function secondsLeft({ bytes, avgBps }: UpdateProgressState, total: number): number | null {
  return avgBps > 0 && total > bytes ? (total - bytes) / avgBps : null
}

function amountText({ bytes, avgBps }: UpdateProgressState, total: number): string {
  const amount = total > 0 ? `${formatBytes(bytes)} / ${formatBytes(total)}` : formatBytes(bytes)
  return `${amount} · ${formatBytes(Math.round(avgBps))}/s`
}
