import type { ApiKey, Model } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { NO_VALUE } from '../../../shell/kit/format'
import { Sheet } from '../../../shell/kit/ui'
import { useSheetSubject } from '../../../shell/kit/ui/modal/useSheetAbout'
import { CopyRow } from '../CopyLine'
import { ipLimitSummary } from '../keySummaries'
import type { CopyDesk } from '../useCopyDesk'
import './keySheets.css'

interface ApiKeyDetailSheetProps {
  /** Open while there is one. */
  readonly target: ApiKey | null
  readonly onClose: () => void
  readonly findModel: (modelId: string) => Model | undefined
  readonly desk: CopyDesk
}

/** Which models and which addresses a key is limited to. */
export function ApiKeyDetailSheet({ target, onClose, findModel, desk }: ApiKeyDetailSheetProps) {
  const { t } = useI18n()
  const { subject: apiKey } = useSheetSubject(target)
  const models = apiKey?.allowedModels ?? []
  const ips = apiKey?.allowedIps ?? []
  const knowsIps = ipLimitSummary(apiKey?.allowedIps).kind !== 'unknown'
  return (
    <Sheet open={target !== null} onClose={onClose} title={apiKey?.name ?? ''}>
      <section className="qc-keylimits">
        <h3>{t('限定模型（{n}）', { n: models.length })}</h3>
        {models.length === 0 && <p>{t('不限')}</p>}
        {models.map(id => {
          const model = findModel(id)
          return (
            <CopyRow key={id} text={id} field={`detail-model-${id}`} desk={desk}>
              <b>{model?.displayName ?? id}</b>
              {model && <code>{id}</code>}
            </CopyRow>
          )
        })}
      </section>
      <section className="qc-keylimits">
        <h3>{t('IP 白名单（{n}）', { n: ips.length })}</h3>
        {ips.length === 0 && <p>{knowsIps ? t('不限') : NO_VALUE}</p>}
        {ips.map(ip => (
          <CopyRow key={ip} text={ip} field={`detail-ip-${ip}`} desk={desk}>
            <code>{ip}</code>
          </CopyRow>
        ))}
      </section>
    </Sheet>
  )
}
