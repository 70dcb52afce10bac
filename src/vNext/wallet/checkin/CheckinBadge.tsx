import { CalendarCheck } from 'lucide-react'
import { useState } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useCachedResource } from '../../shell/kit/data/useCachedResource'
import { useNow } from '../../shell/kit/data/useNow'
import { useReturn } from '../../shell/kit/data/useReturn'
import { classes, IconButton } from '../../shell/kit/ui'
import { LazyPart, lazyPart } from '../../shell/kit/ui/LazyPart'
import { LazyPartOffline } from '../../shell/kit/ui/LazyPartOffline'
import '../../shell/kit/ui/marks.css'
import { checkinDay, isCheckinDue, loadCheckinStatus } from './checkinStatus'

const Sheet = lazyPart(() => import('./CheckinSheet'), 'CheckinSheet')

/** Opens today's check-in, with a dot until it is made; nothing where there is none. */
export function CheckinBadge({ className }: { className?: string }) {
  const { t } = useI18n()
  const api = useApi()
  const { user } = useSession()
  const [isOpen, setIsOpen] = useState(false)
  const status = useCachedResource('checkin', () => loadCheckinStatus(api), [api], { enabled: user !== null })
  // A page that stays open for days must not say that today's is made.
  const today = useNow(60_000, checkinDay)
  useReturn(status.refresh)
  // Keeps its place among the buttons beside it until it is known whether there is one.
  if (user && !status.data && status.status === 'loading')
    return <span className={classes('qc-iconbtn', className)} />
  if (!user || !status.data?.enabled) return null

  const isDue = isCheckinDue(status.data, today)
  const close = () => {
    setIsOpen(false)
    // The sheet may have found it made on another device, or a new day.
    status.refresh()
  }
  return (
    <>
      <IconButton
        className={className}
        label={t(isDue ? '每日签到：今天还没签' : '每日签到：今天已签')}
        title={t(isDue ? '今天还没签到' : '今天已签到')}
        onClick={() => setIsOpen(true)}
      >
        <CalendarCheck size={19} className="qc-icon" />
        {isDue && <span className="qc-spot is-corner" />}
      </IconButton>
      <LazyPart
        source={Sheet}
        ahead={!isOpen}
        offline={retry => <LazyPartOffline onRetry={retry} />}
        open={isOpen}
        onClose={close}
        onClaimed={status.refresh}
      />
    </>
  )
}
