/*
 * Draws a button for each listed search provider, with the state of its key and what is left of
 * its quota, and below them a link to the selected provider's console. It keeps no state: a click
 * hands the id to the parent, and the buttons change once the parent passes a new selection down.
 */
import { ExternalLink } from 'lucide-react'
import type { WebSearchConfig, WebSearchProvider } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Chip, classes } from '../../../shell/kit/ui'
import { providerKeyStateText } from './searchKeys'
import { findSearchProvider, searchProviderName, WEB_SEARCH_PROVIDERS } from './searchProviders'
import { isLow, quotaBadgeText } from './searchQuota'
import type { SearchQuotasState } from './useSearchQuotas'

interface ProviderChoiceProps {
  readonly config: WebSearchConfig
  readonly quotas: SearchQuotasState
  /**
   * Sets the pressed look and the console link. The 使用中 chip follows config.provider instead, so
   * the two can sit on different buttons.
   */
  readonly selected: WebSearchProvider
  /**
   * Called on every click, also for the provider that is already selected.
   */
  readonly onSelect: (provider: WebSearchProvider) => void
}

/** Which provider's key and count are on show. It does not change which one searches. */
export function ProviderChoice({ config, quotas, selected, onSelect }: ProviderChoiceProps) {
  const { t } = useI18n()
  // A provider that is not in the list gets no console link, but the buttons are drawn all the
  // same.
  const known = findSearchProvider(selected)
  return (
    <div className="qc-admin-field">
      <span className="qc-label qc-search-label">{t('搜索服务')}</span>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would draw another group */}
      <div className="qc-search-providers" role="group" aria-label={t('搜索服务')}>
        {WEB_SEARCH_PROVIDERS.map(({ id, name, description }) => {
          // The config may lack an entry for a listed provider; its button then shows name and
          // description without any facts.
          const state = config.providers[id]
          // Without a configured key this is false or undefined, and the badge is left out even if
          // a count is known.
          const quota = state?.configured && quotas.quotaOf(id)
          return (
            <button
              key={id}
              type="button"
              aria-pressed={id === selected}
              className={classes('qc-search-provider', id === selected && 'is-selected')}
              onClick={() => onSelect(id)}
            >
              <span>
                <b>{t(name)}</b>
                {id === config.provider && <Chip>{t('使用中')}</Chip>}
              </span>
              <small>{t(description)}</small>
              <span className="qc-search-facts">
                {state && (
                  <span className={state.configured ? 'is-ok' : undefined}>
                    {providerKeyStateText(state)}
                  </span>
                )}
                {quota && (
                  <span className={isLow(quota.remaining) ? 'is-low' : undefined}>
                    {quotaBadgeText(quota)}
                  </span>
                )}
              </span>
            </button>
          )
        })}
      </div>
      {known && (
        <a
          className="qc-link qc-search-console"
          href={known.consoleUrl}
          target="_blank"
          rel="noopener noreferrer"
        >
          {t('打开 {name} 控制台', { name: searchProviderName(selected) })}
          <ExternalLink size={13} className="qc-icon" />
        </a>
      )}
    </div>
  )
}
