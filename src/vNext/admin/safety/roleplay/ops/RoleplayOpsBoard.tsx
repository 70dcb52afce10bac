import { ArrowRight } from 'lucide-react'
import type { RoleplayOverview } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import type { AsyncResourceState } from '../../../../shell/kit/data/useAsyncResource'
import { Button, Kpi, Skeleton } from '../../../../shell/kit/ui'
import { AdminLoaded } from '../../../frame/AdminPage'
import { FrozenConversationsPanel, useFrozenConversations } from './FrozenConversationsPanel'
import { roleplayKpiTiles } from './figures'
import './opsBoard.css'
import { RoleplayGates } from './RoleplayGates'

interface RoleplayOpsBoardProps {
  readonly overview: AsyncResourceState<RoleplayOverview>
  readonly onGoReview: () => void
}

export function RoleplayOpsBoard({ overview, onGoReview }: RoleplayOpsBoardProps) {
  const { t } = useI18n()
  const frozen = useFrozenConversations()
  return (
    <AdminLoaded state={overview} skeleton={<Skeleton height={320} radius={16} />}>
      {now => (
        <>
          <div className="qc-rp-figures">
            {roleplayKpiTiles(now).map(({ label, value, sub, highlight }) => (
              <Kpi key={label} label={label} value={value} sub={sub} tone={highlight ? 'warn' : undefined} />
            ))}
          </div>
          <RoleplayGates settings={now.settings} onTurned={overview.reload} />
          {now.pendingRequests > 0 && (
            <Button variant="primary" className="qc-rp-todo" onClick={onGoReview}>
              {t('去处理 {n} 条上架申请', { n: now.pendingRequests })}
              <ArrowRight size={16} className="qc-icon" />
            </Button>
          )}
          <FrozenConversationsPanel
            read={frozen}
            isAnyFrozen={(now.fuse?.frozenConversations ?? 0) > 0}
            onChanged={overview.reload}
          />
        </>
      )}
    </AdminLoaded>
  )
}
