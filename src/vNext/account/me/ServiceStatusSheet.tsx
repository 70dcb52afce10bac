import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useCachedResource } from '../../shell/kit/data/useCachedResource'
import { Loaded, MODEL_STATUS_LABELS, Rows, Sheet, Skeleton, StatusDot } from '../../shell/kit/ui'
import './me.css'

interface ServiceStatusSheetProps {
  readonly open: boolean
  readonly onClose: () => void
}

export function ServiceStatusSheet({ open, onClose }: ServiceStatusSheetProps) {
  const { t } = useI18n()
  return (
    <Sheet open={open} onClose={onClose} title={t('服务状态')} footnote={t('状态实时来自平台监测')}>
      <ModelStates />
    </Sheet>
  )
}

function ModelStates() {
  const { t } = useI18n()
  const api = useApi()
  const models = useCachedResource('me.models', async () => (await api.models.list()).items, [api])
  const skeleton = (
    <div className="qc-stack" role="status" aria-label={t('加载中')}>
      <Skeleton height={44} />
      <Skeleton height={44} />
      <Skeleton height={44} />
    </div>
  )
  return (
    <Loaded state={models} skeleton={skeleton}>
      {items => (
        <Rows className="me2-states">
          {items.map(({ id, displayName, status }) => (
            <div key={id} className="qc-row">
              <StatusDot status={status} />
              <span className="qc-row-main">{displayName}</span>
              <span className="qc-row-end">{t(MODEL_STATUS_LABELS[status])}</span>
            </div>
          ))}
        </Rows>
      )}
    </Loaded>
  )
}
