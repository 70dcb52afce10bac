import { LayoutGrid, RefreshCw, Rows3 } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { ModelHealthItem } from '../../../core/api/types'
import { useApi, useSession } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { useKept } from '../../../shell/kit/data/useKept'
import { useLatest } from '../../../shell/kit/data/useLatest'
import { useLocalChanges } from '../../../shell/kit/data/useLocalChanges'
import { useNow } from '../../../shell/kit/data/useNow'
import {
  Button,
  Card,
  ConfirmDialog,
  RefreshingBadge,
  resourceFlags,
  SegmentedControl,
  Skeleton,
} from '../../../shell/kit/ui'
import { AdminLoaded, AdminPage } from '../../frame/AdminPage'
import { refusalOf } from '../../shared/refusal'
import { AutoCheckBar } from './AutoCheckBar'
import { HealthList } from './HealthList'
import { HealthTotals } from './HealthTotals'
import './health.css'
import { FIRST_WINDOW, HEALTH_POLL_MS, HEALTH_WINDOWS } from './healthTables'
import { type HealthView, readHealthView, storeHealthView } from './healthView'
import { probeConfirmText } from './probeCost'
import { useModelProbes } from './useModelProbes'

const isWindow = (stored: unknown) => HEALTH_WINDOWS.some(({ minutes }) => minutes === stored)

/** Whether each model on the shelf works for its users right now. */
export function AdminModelHealthPage() {
  const { t } = useI18n()
  const api = useApi()
  const isAdmin = useSession().user?.role === 'admin'
  const [windowMinutes, setWindowMinutes] = useKept<number>('window', FIRST_WINDOW, isWindow)
  const [view, setView] = useState(readHealthView)
  const [toProbe, setToProbe] = useState<ModelHealthItem | null>(null)
  const { probes, probe } = useModelProbes()

  const loadedAt = useRef(0)
  const read = useAsyncResource(
    async () => {
      loadedAt.current = Date.now()
      return { ...(await api.admin.modelHealth(windowMinutes)), windowMinutes }
    },
    [api, windowMinutes],
    { keepDataOnError: true },
  )
  const [report, changeReport] = useLocalChanges(read.data)
  // An answer that takes long must not be thrown away for the next one, but one that never comes is not waited for.
  const now = usePolling(() => {
    const isAwaited = read.status === 'loading' && Date.now() - loadedAt.current <= HEALTH_POLL_MS
    if (!isAwaited) read.reload()
  })
  const { data: models } = useAsyncResource(async () => (isAdmin ? api.admin.models() : []), [api, isAdmin], {
    keepDataOnError: true,
  })

  const chooseView = (next: HealthView) => {
    setView(next)
    storeHealthView(next)
  }

  return (
    <AdminPage title={t('模型监控')}>
      {!refusalOf(read) && (
        <div className="qc-toolbar qc-health-tools">
          <SegmentedControl
            kind="tabs"
            label={t('统计窗口')}
            value={String(windowMinutes)}
            options={HEALTH_WINDOWS.map(({ minutes, label }) => ({
              value: String(minutes),
              label: t(label),
            }))}
            onChange={minutes => setWindowMinutes(Number(minutes))}
          />
          <i className="qc-spacer" />
          {resourceFlags(read).refreshing && <RefreshingBadge />}
          <SegmentedControl
            kind="tabs"
            label={t('视图形态')}
            value={view}
            options={[
              { value: 'table', label: t('列表'), icon: <Rows3 size={15} className="qc-icon" /> },
              { value: 'card', label: t('卡片'), icon: <LayoutGrid size={15} className="qc-icon" /> },
            ]}
            onChange={chooseView}
          />
          <Button small onClick={read.reload}>
            <RefreshCw size={14} className="qc-icon" />
            {t('刷新')}
          </Button>
        </div>
      )}
      <AdminLoaded
        state={read}
        skeleton={
          <>
            <Skeleton height={106} radius={16} />
            <Skeleton height={420} radius={16} />
          </>
        }
      >
        {loaded => {
          const { autoProbe, totals, generatedAt } = report ?? loaded
          // The figures of another window never look like those that were asked for.
          const isAwaiting = loaded.windowMinutes !== windowMinutes
          return (
            <>
              <Card flush>
                <AutoCheckBar
                  settings={autoProbe}
                  isAdmin={isAdmin}
                  onChanged={settings => {
                    changeReport(now => ({ ...now, autoProbe: settings }))
                    read.reload()
                  }}
                />
                <HealthTotals totals={totals} generatedAt={generatedAt} isAwaiting={isAwaiting} />
              </Card>
              <HealthList
                report={report ?? loaded}
                isAwaiting={isAwaiting}
                now={now}
                models={models}
                view={view}
                probes={probes}
                onProbe={isAdmin ? setToProbe : undefined}
              />
            </>
          )
        }}
      </AdminLoaded>
      <ConfirmDialog
        open={toProbe !== null}
        title={t('确认拨测')}
        message={
          toProbe
            ? probeConfirmText(
                toProbe,
                models?.find(({ id }) => id === toProbe.modelId),
                t,
              )
            : ''
        }
        confirmText="确认拨测"
        onConfirm={() => {
          if (!toProbe) return
          setToProbe(null)
          void probe(toProbe.modelId)
        }}
        onCancel={() => setToProbe(null)}
      />
    </AdminPage>
  )
}

/** Keeps the figures fresh while somebody can see them. Answers the time by which they are told. */
function usePolling(poll: () => void): number {
  const latest = useLatest(poll)
  useEffect(() => {
    const timer = setInterval(() => {
      if (!document.hidden) latest.current()
    }, HEALTH_POLL_MS)
    return () => clearInterval(timer)
  }, [latest])
  return useNow(HEALTH_POLL_MS)
}
