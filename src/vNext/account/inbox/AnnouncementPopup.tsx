import { useEffect, useRef, useState } from 'react'
import type { Announcement } from '../../core/api/types'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { forgetWithUser } from '../../core/userMemory'
import { useAction } from '../../shell/kit/data/useAction'
import { useLatest } from '../../shell/kit/data/useLatest'
import { useReturn } from '../../shell/kit/data/useReturn'
import { formatDateTime } from '../../shell/kit/format'
import { BusyButton, Dialog } from '../../shell/kit/ui'
import { BroadcastImage } from './BroadcastImage'
import { LinkifiedText } from './LinkifiedText'
import { useQuietMoment } from './useQuietMoment'
import './announcementPopup.css'

/** Nobody has read the next one so soon after the last: the press is the rest of a double press. */
const TOO_SOON_MS = 400

// Pages without pop-ups end this one and start it again. What the user has closed stays closed all the same.
let closedBy: string | null | undefined = null
forgetWithUser(() => {
  closedBy = null
})

interface AnnouncementPopupProps {
  /** Nothing is left to announce: what waits for its turn may come. */
  readonly onDone?: () => void
}

/** Shows each announcement until the user has acknowledged it. Closed otherwise, it comes back at the next start. */
export function AnnouncementPopup({ onDone }: AnnouncementPopupProps) {
  const { t } = useI18n()
  const api = useApi()
  const userId = useSession().user?.id
  const [queue, setQueue] = useState<readonly Announcement[]>([])
  const [isLoaded, setIsLoaded] = useState(false)
  const [isDismissed, setIsDismissed] = useState(closedBy === userId)
  const [current] = isDismissed ? [] : queue
  const dismiss = () => {
    closedBy = userId
    setIsDismissed(true)
  }
  const isWaiting = current !== undefined
  const isOpen = useQuietMoment(isWaiting, userId) && isWaiting

  const isDone = isLoaded && !isWaiting
  const latestOnDone = useLatest(onDone)
  useEffect(() => {
    if (isDone) latestOnDone.current?.()
  }, [isDone, latestOnDone])

  useEffect(() => {
    let isWanted = true
    const load = async () => {
      const unacked = await api.announcements.unacked().catch(() => [])
      if (!isWanted) return
      setQueue(unacked)
      setIsLoaded(true)
    }
    void load()
    return () => {
      isWanted = false
    }
  }, [api])

  // Some may have been acknowledged in another tab meanwhile.
  useReturn(async () => {
    const unacked = isWaiting && (await api.announcements.unacked().catch(() => null))
    if (unacked) setQueue(left => left.filter(({ id }) => unacked.some(other => other.id === id)))
  })

  const lastAt = useRef(Number.NEGATIVE_INFINITY)
  const acknowledge = useAction({
    // One that could not be acknowledged comes back; it must not hold up the next.
    send: ({ id }: Announcement) => api.announcements.ack(id).catch(() => {}),
    onDone: (_, { id }) => {
      lastAt.current = performance.now()
      setQueue(left => left.filter(other => other.id !== id))
    },
  })
  const press = () => {
    if (current && performance.now() - lastAt.current >= TOO_SOON_MS) acknowledge.run(current)
  }

  const title = current?.title || t('acc.announcementFallbackTitle')
  return (
    <Dialog
      open={isOpen}
      onClose={dismiss}
      title={title}
      width={420}
      footer={
        <BusyButton variant="primary" block busy={acknowledge.busy} onClick={press}>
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
