import { useId, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { serverNow } from '../../../core/serverClock'
import { useNow } from '../../../shell/kit/data/useNow'
import { Button, ErrorState, ListFoot, Skeleton, StateBlock, TermHint } from '../../../shell/kit/ui'
import { relayTtlState } from '../../works/retention'
import type { VideoWorks } from './useVideoWorks'
import { VideoPlayerDialog } from './VideoPlayerDialog'
import { VideoWorkCard } from './VideoWorkCard'
import './videoWorks.css'

const EXPLANATION =
  '生成的视频先落在服务器「暂存区」（只有本设备能看，24 小时后清掉）。点「同步」就搬进中转箱，手机/平板都能取，72 小时后自动删除——所以喜欢的视频记得保存到手机。服务器上只留一条不含画面和描述的消费记录。'
const NOTE =
  '刚生成的视频只有这台设备看得到，24 小时内点「同步」可以存进账号；同步后 3 天内换手机、平板都能下载。想长期留着就点「保存」。'

interface WorksSectionProps {
  readonly works: VideoWorks
  /** Leads to the form. */
  readonly onCreate: () => void
}

export function WorksSection({ works, onCreate }: WorksSectionProps) {
  const { t } = useI18n()
  const titleId = useId()
  const now = useNow(60_000, serverNow)
  const [openId, setOpenId] = useState<string | null>(null)
  const { first, items } = works.list
  const shown = items
    .map(work => ({ work, ttl: relayTtlState(work, now) }))
    .filter(({ ttl }) => ttl.kind !== 'expired')
  // Expiry closes no player: what is being watched may be seen to its end.
  const playing = items.find(({ id }) => id === openId)
  const isFirstLoad = first.status === 'loading' && !first.data

  const closePlayer = () => {
    setOpenId(null)
    works.arm(null)
  }
  return (
    <section className="qc-vs-works" aria-labelledby={titleId}>
      <h2 className="qc-sr" id={titleId}>
        {t('成片')}
      </h2>
      <p className="qc-hint">
        {t(NOTE)}
        <TermHint text={t(EXPLANATION)} />
      </p>
      {shown.length > 0 && (
        <ul className="qc-vid-works" aria-label={t('成片列表')}>
          {shown.map(({ work, ttl }) => (
            <li key={work.id}>
              <VideoWorkCard work={work} ttl={ttl} works={works} onOpen={() => setOpenId(work.id)} />
            </li>
          ))}
        </ul>
      )}
      {isFirstLoad && (
        <div className="qc-vid-works" role="status" aria-label={t('成片加载中')}>
          <Skeleton height="auto" radius={16} style={{ aspectRatio: '16 / 9' }} />
          <Skeleton height="auto" radius={16} style={{ aspectRatio: '16 / 9' }} />
        </div>
      )}
      {first.status === 'error' && !first.data && <ErrorState error={first.error} onRetry={first.reload} />}
      {first.data && shown.length === 0 && (
        <StateBlock
          title={t('还没有成片')}
          hint={t('写一句画面描述，点「生成」试试；成片会在这里短暂暂存')}
          action={
            <Button variant="ghost" onClick={onCreate}>
              {t('去创作')}
            </Button>
          }
        />
      )}
      <ListFoot list={works.list} end={null} />
      {playing && (
        <VideoPlayerDialog
          work={playing}
          ttl={relayTtlState(playing, now)}
          works={works}
          onClose={closePlayer}
        />
      )}
    </section>
  )
}
