import { useEffect, useState } from 'react'
import type { Announcement } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/data/useAction'
import { formatDateTime } from '../../shell/format'
import { isPageHidden } from '../../shell/inbox'
import { BusyButton, Dialog } from '../../shell/ui'
import { BroadcastImage } from './BroadcastImage'
import { LinkifiedText } from './LinkifiedText'
import { useQuietMoment } from './useQuietMoment'
import './announcementPopup.css'

/** Shows each announcement until the user has acknowledged it. Closed otherwise, it comes back at the next start. */
export function AnnouncementPopup() {
  const { t } = useI18n()
  const api = useApi()
  const [queue, setQueue] = useState<readonly Announcement[]>([])
  const [isDismissed, setIsDismissed] = useState(false)
  const [current] = isDismissed ? [] : queue
  const isOpen = useQuietMoment(current !== undefined) && current !== undefined

  useEffect(() => {
    let isWanted = true
    const load = async (take: (unacked: readonly Announcement[]) => void) => {
      const unacked = await api.announcements.unacked().catch(() => null)
      if (unacked && isWanted) take(unacked)
    }
    // Some may have been acknowledged in another tab meanwhile.
    const onVisibility = () => {
      if (isPageHidden()) return
      void load(unacked => setQueue(left => left.filter(({ id }) => unacked.some(other => other.id === id))))
    }
    void load(setQueue)
    document.addEventListener('visibilitychange', onVisibility)
    return () => {
      isWanted = false
      document.removeEventListener('visibilitychange', onVisibility)
    }
  }, [api])

  const acknowledge = useAction({
    // One that could not be acknowledged comes back; it must not hold up the next.
    send: ({ id }: Announcement) => api.announcements.ack(id).catch(() => {}),
    onDone: (_, { id }) => setQueue(left => left.filter(other => other.id !== id)),
  })

  const title = current?.title || t('acc.announcementFallbackTitle')
  return (
    <Dialog
      open={isOpen}
      onClose={() => setIsDismissed(true)}
      title={title}
      width={420}
      footer={
        <BusyButton
          variant="primary"
          block
          busy={acknowledge.busy}
          onClick={() => current && acknowledge.run(current)}
        >
          {t('已收到')}
        </BusyButton>
      }
    >
      {current && (
        <div className="qc-announcement" key={current.id}>
          <BroadcastImage kind="announcement" id={current.id} url={current.imageUrl} alt={current.title} />
          <LinkifiedText content={current.content} />
          <time dateTime={current.createdAt}>{formatDateTime(current.createdAt)}</time>
          {queue.length > 1 && (
            <p className="qc-hint">{t('还有 {n} 条未读公告，确认后继续展示', { n: queue.length - 1 })}</p>
          )}
        </div>
      )}
    </Dialog>
  )
}
