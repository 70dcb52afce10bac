import { ChevronDown, ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import type { Model } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import type { PickerPrefs } from './pickerPrefs'
import { vendorSections } from './pickerRules'

interface ModelSectionsProps {
  /** Those that match the search. */
  readonly models: readonly Model[]
  readonly query: string
  readonly prefs: PickerPrefs
  /** The active model's section, open whatever was folded away before. */
  readonly shown: string | null
  readonly onFoldShown: () => void
  readonly renderRow: (model: Model) => ReactNode
}

/** The models under their makers; what the user folded away stays folded, but for the active model. */
export function ModelSections({ models, query, prefs, shown, onFoldShown, renderRow }: ModelSectionsProps) {
  const { t } = useI18n()
  const isFolded = (name: string) => prefs.collapsed.includes(name)

  const toggle = (name: string) => {
    if (name === shown) {
      onFoldShown()
      if (isFolded(name)) return
    }
    prefs.toggleCollapsed(name)
  }

  if (models.length === 0) {
    return (
      <p className="qc-mp-empty" role="status">
        {query ? t('没有匹配「{query}」的模型', { query }) : t('这个分组里暂时没有可选的对话模型')}
      </p>
    )
  }
  return vendorSections(models).map(({ name, models: own }) => {
    const isOpen = query !== '' || name === shown || !isFolded(name)
    const Chevron = isOpen ? ChevronDown : ChevronRight
    return (
      <section key={name} aria-label={t(name)}>
        <button type="button" className="qc-mp-section" aria-expanded={isOpen} onClick={() => toggle(name)}>
          <Chevron size={14} className="qc-icon" />
          {t(name)}
          <span>{own.length}</span>
        </button>
        {isOpen && own.map(renderRow)}
      </section>
    )
  })
}
