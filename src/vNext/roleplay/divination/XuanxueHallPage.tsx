import { type ReactNode, useEffect, useMemo } from 'react'
import { useApi, useSession } from '../../core/contexts'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { dismissFeatureSpotlight } from '../../shell/kit/guides/marks'
import { ErrorState, Screen, Spinner, StateBlock } from '../../shell/kit/ui'
import { BackToChat } from '../hall/BackToChat'
import { useAttestation } from '../hall/useAttestation'
import { setWorldTheme } from '../worldTheme'
import { hallsOf, ticketsOf } from './halls'
import { useRecentReadings } from './useRecentReadings'
import { useXuanxueGate } from './useXuanxueGate'
import { XuanxueHalls } from './XuanxueHalls'
import './xuanxueHall.css'

export function XuanxueHallPage() {
  const api = useApi()
  const userId = useSession().user?.id
  const status = useAsyncResource(() => api.roleplay.status(), [api])
  const scripts = useAsyncResource(() => api.roleplay.plaza('script'), [api])
  const { readings, latestOf } = useRecentReadings()
  const gate = useXuanxueGate(status, userId)
  const { attested, ask, dialog } = useAttestation(status.data?.attested)
  useEffect(() => dismissFeatureSpotlight('xuanxue', userId), [userId])

  const halls = useMemo(() => hallsOf(scripts.data ?? []), [scripts.data])

  if (gate.kind === 'blocked') {
    return (
      <XuanxuePageFrame isDoorstep>
        <StateBlock page title={gate.title} hint={gate.hint} />
      </XuanxuePageFrame>
    )
  }
  if (gate.kind === 'loading') {
    return (
      <XuanxuePageFrame isDoorstep>
        {status.status === 'error' ? (
          <ErrorState page error={status.error} onRetry={status.reload} />
        ) : (
          <div className="xx-wait">
            <Spinner size={22} />
          </div>
        )}
      </XuanxuePageFrame>
    )
  }
  return (
    <XuanxuePageFrame dialog={dialog}>
      <XuanxueHalls
        halls={halls}
        loading={scripts.status === 'loading' && !scripts.data}
        error={scripts.data ? undefined : scripts.error}
        onRetry={scripts.reload}
        tickets={ticketsOf(readings, halls)}
        latestOf={latestOf}
        attested={attested}
        onNeedAttest={ask}
      />
    </XuanxuePageFrame>
  )
}

interface XuanxuePageFrameProps {
  /** Instead of the halls: while they load, and where they are closed. */
  readonly isDoorstep?: boolean
  readonly children: ReactNode
  readonly dialog?: ReactNode
}

/** Belongs to no world: each hall has its own. */
function XuanxuePageFrame({ isDoorstep, children, dialog }: XuanxuePageFrameProps) {
  useEffect(() => setWorldTheme(null), [])
  return (
    <Screen pageClassName="qc-xx-page" footer={dialog}>
      {isDoorstep && (
        <header className="xx-head is-bare">
          <BackToChat />
        </header>
      )}
      {children}
    </Screen>
  )
}
