import { X } from 'lucide-react'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { useSession } from '../../core/contexts'
import { isBusy, onBusyChange } from '../../core/flags/busy'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { addGenerationNoticeListener, type GenerationNotice, isPageHidden } from '../../shell/kit/inbox'
import { routeHref } from '../../shell/kit/routing/route'
import { classes, IconButton } from '../../shell/kit/ui'
import './generationDone.css'

const SHOWN_MS = 4500
const LEAVE_MS = 240

interface Shown {
  readonly notice: GenerationNotice
  readonly isLeaving: boolean
}

/** Says on any page that a picture or a video is done, and leads there. */
export function GenerationDoneBanner() {
  const { t } = useI18n()
  const userId = useSession().user?.id
  const [shown, setShown] = useState<Shown | null>(null)
  // Dialogs and tours have the word first: until they are gone nothing lies over them, and no time runs.
  const isHeldBack = useSyncExternalStore(onBusyChange, isBusy)
  const leave = () => setShown(current => current && { ...current, isLeaving: true })

  useEffect(() => {
    if (!userId) return
    return addGenerationNoticeListener(userId, notice => setShown({ notice, isLeaving: false }))
  }, [userId])

  useEffect(() => {
    if (!shown || isHeldBack) return
    if (shown.isLeaving) {
      const timer = setTimeout(() => setShown(null), LEAVE_MS)
      return () => clearTimeout(timer)
    }
    return afterInSight(SHOWN_MS, () => setShown({ ...shown, isLeaving: true }))
  }, [shown, isHeldBack])

  return (
    <div className="qc-gendone-place" role="status">
      {shown && !isHeldBack && (
        <div className={classes('qc-gendone', shown.isLeaving && 'is-leaving')}>
          <a href={routeHref(shown.notice.route, { focus: shown.notice.focus ?? 'works' })} onClick={leave}>
            <i className="qc-gendone-dot" aria-hidden="true" />
            <span className="qc-gendone-text">
              <b>{shown.notice.title}</b>
              <span>{shown.notice.body}</span>
            </span>
            <span className="qc-gendone-go">{t('查看')}</span>
          </a>
          <IconButton label={t('关闭')} onClick={leave}>
            <X size={18} className="qc-icon" />
          </IconButton>
        </div>
      )}
    </div>
  )
}

/** Acts once the page was in sight for so long without a break. Answers how to call it off. */
function afterInSight(ms: number, act: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const start = () => {
    clearTimeout(timer)
    if (!isPageHidden()) timer = setTimeout(act, ms)
  }
  start()
  document.addEventListener('visibilitychange', start)
  return () => {
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', start)
  }
}
