import { useMemo, useState } from 'react'
import type { ApiKey } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { useKept } from '../../shell/kit/data/useKept'
import { backTargetFor } from '../../shell/kit/routing/backTarget'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import { Banner, PageHeader, Screen } from '../../shell/kit/ui'
import { shelfModels } from '../keys/modelShelf'
import { useModelShelf } from '../keys/useModelShelf'
import { KeyFilter, ModelFilter } from './UsageFilters'
import { UsageList } from './UsageList'
import './usagePage.css'
import { type ModelNames, namesOf, usageModelChips, withRecordModels } from './usageModels'
import { useUsageRecords } from './useUsageRecords'

const NO_MODELS: ModelNames = new Map()
const NO_KEYS: readonly ApiKey[] = []

/** Every request, what it used and what it cost: the application's own and those of developer keys. */
export function UsagePage() {
  const { t } = useI18n()
  const { path, query } = useHashRoute()
  const { apiKeys } = useApi()
  const [model, setModel] = useKept('model', '')
  const linkedKeyId = query.get('apiKeyId') ?? ''
  const [apiKeyId, setApiKeyId] = useKept('apiKeyId', linkedKeyId)
  // The navigation beside the page leads here too, to the records of all keys.
  const [followedKeyId, setFollowedKeyId] = useState(linkedKeyId)
  if (followedKeyId !== linkedKeyId) {
    setFollowedKeyId(linkedKeyId)
    setApiKeyId(linkedKeyId)
  }
  const records = useUsageRecords({ model, apiKeyId })
  const keys = useAsyncResource(() => apiKeys.list(), [apiKeys])
  const { state: catalogue } = useModelShelf()
  const names = useMemo(() => namesOf(shelfModels(catalogue.data)), [catalogue.data])

  // Once seen they stay, or a filter would take away the chip that undoes it.
  const [recordModels, setRecordModels] = useState(NO_MODELS)
  const isCatalogueSettled = catalogue.status !== 'loading'
  if (isCatalogueSettled) {
    const seen = withRecordModels(recordModels, records.items, names)
    if (seen !== recordModels) setRecordModels(seen)
  }
  const modelChips = useMemo(() => usageModelChips(names, recordModels), [names, recordModels])
  const isNameMissing =
    catalogue.status === 'error' &&
    records.first.status === 'ready' &&
    records.items.some(({ modelDisplayName }) => !modelDisplayName)

  return (
    <Screen
      width="narrow"
      keep="page"
      header={<PageHeader title={t('用量明细')} back={backTargetFor(path, query) ?? '/wallet'} />}
    >
      <div className="qc-usage-filters">
        <ModelFilter value={model} onChange={setModel} models={modelChips} />
        <KeyFilter
          value={apiKeyId}
          onChange={setApiKeyId}
          keys={keys.status === 'error' ? NO_KEYS : keys.data}
        />
      </div>
      {isNameMissing && (
        <Banner
          tone="warn"
          action={
            <button type="button" className="is-action" onClick={catalogue.reload}>
              {t('重试')}
            </button>
          }
        >
          {t('模型名称暂时取不到，下面按模型 ID 显示')}
        </Banner>
      )}
      <UsageList records={records} names={names} isFiltered={model !== '' || apiKeyId !== ''} />
      <p className="qc-usage-note">{t('金额与 Token 数均为服务端账单记录')}</p>
    </Screen>
  )
}
