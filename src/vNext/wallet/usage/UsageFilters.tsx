import type { ApiKey } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Choice, FilterRow } from '../../shell/ui'
import type { ModelNames } from './usageModels'

/** Empty for everything. */
export interface UsageFilter {
  readonly model: string
  readonly apiKeyId: string
}

interface UsageFiltersProps {
  readonly filter: UsageFilter
  readonly onChange: (filter: UsageFilter) => void
  readonly models: ModelNames
  /** Undefined until they are known. */
  readonly keys: readonly ApiKey[] | undefined
}

export function UsageFilters({ filter, onChange, models, keys }: UsageFiltersProps) {
  const { t } = useI18n()
  const { model: chosenModel, apiKeyId } = filter
  const showModel = (model: string) => onChange({ ...filter, model })
  const showKey = (apiKeyId: string) => onChange({ ...filter, apiKeyId })
  const isKnownKey = keys?.some(({ id }) => id === apiKeyId) ?? false
  return (
    <div className="qc-usage-filters">
      <FilterRow label={t('按模型筛选')}>
        <Choice active={chosenModel === ''} onClick={() => showModel('')}>
          {t('全部')}
        </Choice>
        {[...models].map(([id, name]) => (
          <Choice key={id} active={chosenModel === id} onClick={() => showModel(id)}>
            {name}
          </Choice>
        ))}
      </FilterRow>
      {(apiKeyId !== '' || Boolean(keys?.length)) && (
        <FilterRow label={t('按 API Key 筛选')}>
          <Choice active={apiKeyId === ''} onClick={() => showKey('')}>
            {t('全部来源')}
          </Choice>
          {keys?.map(({ id, name }) => (
            <Choice key={id} active={apiKeyId === id} onClick={() => showKey(id)}>
              {name}
            </Choice>
          ))}
          {apiKeyId !== '' && !isKnownKey && (
            <Choice active onClick={() => showKey('')}>
              {t('指定密钥 ×')}
            </Choice>
          )}
        </FilterRow>
      )}
    </div>
  )
}
