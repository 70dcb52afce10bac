import { memo, type ReactNode } from 'react'
import type { ApiKey } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Choice, FilterRow } from '../../shell/kit/ui'
import type { ModelNames } from './usageModels'

interface FilterProps {
  /** The id of what is chosen; empty for everything. */
  readonly value: string
  /** The same function at every drawing: there may be hundreds of chips. */
  readonly onChange: (id: string) => void
}

export const ModelFilter = memo(function ModelFilter({
  models,
  ...filter
}: FilterProps & { readonly models: ModelNames }) {
  const { t } = useI18n()
  return (
    <FilterRow label={t('按模型筛选')}>
      <FilterChip {...filter} id="">
        {t('全部')}
      </FilterChip>
      {[...models].map(([id, name]) => (
        <FilterChip {...filter} key={id} id={id}>
          {name}
        </FilterChip>
      ))}
    </FilterRow>
  )
})

interface KeyFilterProps extends FilterProps {
  /** Undefined until they are known. */
  readonly keys: readonly ApiKey[] | undefined
}

export const KeyFilter = memo(function KeyFilter({ keys, ...filter }: KeyFilterProps) {
  const { t } = useI18n()
  const { value, onChange } = filter
  const isUnknownKey = value !== '' && !keys?.some(({ id }) => id === value)
  // Until they are known the row keeps its place, and the records below theirs.
  if (keys?.length === 0 && !isUnknownKey) return null
  return (
    <FilterRow label={t('按 API Key 筛选')}>
      <FilterChip {...filter} id="">
        {t('全部来源')}
      </FilterChip>
      {keys?.map(({ id, name }) => (
        <FilterChip {...filter} key={id} id={id}>
          {name}
        </FilterChip>
      ))}
      {isUnknownKey && (
        <Choice active onClick={() => onChange('')}>
          {t('指定密钥 ×')}
        </Choice>
      )}
    </FilterRow>
  )
})

interface FilterChipProps extends FilterProps {
  readonly id: string
  readonly children: ReactNode
}

function FilterChip({ id, value, onChange, children }: FilterChipProps) {
  return (
    <Choice active={id === value} onClick={() => onChange(id)}>
      <span className="qc-ellipsis">{children}</span>
    </Choice>
  )
}
