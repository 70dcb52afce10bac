import { AdminEntryCard } from './AdminEntryCard'
import { AlertCard } from './AlertCard'
import { HomeFigures } from './HomeFigures'
import { LeaderboardCard } from './LeaderboardCard'
import type { AdminHome } from './loadAdminHome'
import { ModelStatusCard } from './ModelStatusCard'
import { RecentBatches } from './RecentBatches'

interface AdminHomeOverviewProps {
  readonly home: AdminHome
  /** Newer data are on their way. */
  readonly isReloading: boolean
  readonly onReload: () => void
}

export function AdminHomeOverview({ home, isReloading, onReload }: AdminHomeOverviewProps) {
  const { isAdmin, models, batches } = home
  return (
    <>
      <HomeFigures home={home} />
      <div className="qc-home-pair">
        {isAdmin && <ModelStatusCard models={models} />}
        <AlertCard home={home} isReloading={isReloading} onReload={onReload} />
      </div>
      <AdminEntryCard />
      {isAdmin && <RecentBatches batches={batches} />}
      {isAdmin && <LeaderboardCard />}
    </>
  )
}
