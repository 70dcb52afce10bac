/*
 * Joins the parts of the key settings: a header on the provider that searches, the choice of
 * provider, the key form, the remaining count and the question before a deletion. Two providers
 * are in play. keys.provider is the one on show and steers form, count and deletion, while
 * config.provider is the one that searches and fills the header.
 */
import { KeyRound } from 'lucide-react'
import type { WebSearchConfig, WebSearchProvider } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { Card, Chip, ConfirmDialog, classes } from '../../../shell/kit/ui'
import { ProviderChoice } from './ProviderChoice'
import { SearchKeyForm } from './SearchKeyForm'
import { suffixText, webSearchConfigTitle } from './searchKeys'
import { searchProviderName } from './searchProviders'
import { useQuotaEntry } from './useQuotaEntry'
import type { SearchKeysState } from './useSearchKeys'
import type { SearchQuotasState } from './useSearchQuotas'
import { WebSearchQuotaField } from './WebSearchQuotaField'

interface SearchKeyCardProps {
  /**
   * Passed apart from `keys`, whose own config may still be empty; the page then hands over what
   * it loaded.
   */
  readonly config: WebSearchConfig
  readonly keys: SearchKeysState
  readonly quotas: SearchQuotasState
}

/** Which provider searches for the chat, with which key, and how long it will last. */
export function SearchKeyCard({ config, keys, quotas }: SearchKeyCardProps) {
  const { t } = useI18n()
  const { provider } = keys
  // Has to stay above the early return below, because hooks must run in the same order on every
  // render.
  const entry = useQuotaEntry(provider, quotas)
  const state = config.providers[provider]
  // Both steps belong together: a count typed for one provider must not stay in the box when
  // another comes on show, where it could be saved under the wrong name.
  const show = (next: WebSearchProvider) => {
    keys.show(next)
    entry.empty()
  }
  // A newer backend may search with a provider that it tells nothing about.
  if (!state) return null
  // The count can be entered for any configured key, including one from the environment. The
  // question opens through keys.isRemoving, and its message depends on whether the provider on
  // show is also the one that searches. With Tavily searching and 博查搜索 on show, it says that the
  // current service is unaffected.
  return (
    <Card flush className="qc-search-keys" aria-label={t('联网查询 Key 配置')}>
      <ActiveProvider config={config} />
      <div className="qc-search-body">
        <ProviderChoice config={config} quotas={quotas} selected={provider} onSelect={show} />
        <div className="qc-search-pair">
          <SearchKeyForm keys={keys} state={state} />
          <div className="qc-admin-field">
            <span className="qc-label qc-search-label">{t('剩余次数')}</span>
            {state.configured ? (
              <WebSearchQuotaField quotas={quotas} entry={entry} />
            ) : (
              <p className="qc-hint">{t('先保存 Key，再在这里关注剩余次数。')}</p>
            )}
          </div>
        </div>
      </div>
      <p className="qc-admin-note">
        {t(
          '完整 Key 不写入浏览器存储、不进入 URL、日志或审计；服务端使用 AES-256-GCM 加密保存。聊天发起联网查询时，Key 只会由服务器发送给你选择的搜索服务。',
        )}
      </p>
      <ConfirmDialog
        open={keys.isRemoving}
        title={t('删除 {name} 的自填 Key？', { name: searchProviderName(provider) })}
        message={t(
          provider === config.provider
            ? '删除的是当前正在使用的服务：如果服务器环境变量里另有 Key 会自动回落使用；否则聊天里的联网查询将显示未开通。其他家已存的 Key 不受影响。'
            : '只删除这一家的自填 Key，当前正在使用的搜索服务不受影响。以后仍可重新填写。',
        )}
        confirmText="删除"
        danger
        pending={keys.isBusy}
        onConfirm={keys.remove}
        onCancel={() => keys.setIsRemoving(false)}
      />
    </Card>
  )
}

/**
 * Stays the same while the user looks through the other providers, since it reads nothing but the
 * config.
 */
function ActiveProvider({ config }: { readonly config: WebSearchConfig }) {
  const { t } = useI18n()
  // These top-level fields describe the active key, unlike the entries under config.providers. A
  // null updatedAt just drops the time from the line.
  const { configured, updatedAt } = config
  // Already translated, because one of the two texts needs its variables filled in; it must not go
  // through `t` again.
  const hint = configured
    ? t('当前使用 {name} · Key 尾号 {suffix}', {
        name: searchProviderName(config.provider),
        suffix: suffixText(config),
      })
    : t('聊天里的「联网」开关会显示未开通，填写并保存后立即生效')
  return (
    <header className="qc-search-status">
      <KeyRound size={18} className={classes('qc-icon', configured && 'is-ok')} />
      <div>
        <h2>{t(webSearchConfigTitle(config))}</h2>
        <p>
          {hint}
          {updatedAt && ` · ${t('{time} 更新', { time: formatDateTime(updatedAt) })}`}
        </p>
      </div>
      <Chip tone={configured ? 'ok' : 'warn'}>{t(configured ? '已启用' : '未配置')}</Chip>
    </header>
  )
}
