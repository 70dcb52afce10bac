import { ChevronDown, Copy, Eye, Trash2 } from 'lucide-react'
import { memo } from 'react'
import type { ApiKey } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { Banner, Checkbox, Chip, classes, IconButton } from '../../../shell/kit/ui'
import { KeyState } from '../KeyState'
import { GroupTitle } from './GroupTitle'
import { KeyCardStats } from './KeyCardStats'
import '../../styles/facts.css'
import './keyCard.css'
import { DEFAULT_RPM } from '../keyFields'
import { API_KEY_STATUS_CHIPS, API_KEY_STATUS_LABELS, apiKeyDisplayStatus, isApiKeyLive } from '../keyStates'
import { formatShortDate } from '../keySummaries'
import { IMPORT_HINTS, type KeyActions, keyUsageHref } from './keyActions'

interface ApiKeyCardProps {
  readonly apiKey: ApiKey
  readonly groupsVisible: boolean
  readonly acting: boolean
  readonly batchMode: boolean
  readonly selected: boolean
  readonly onToggleSelect: (keyId: string) => void
  readonly expanded: boolean
  readonly onToggleExpanded: (keyId: string) => void
  readonly actions: KeyActions
}

/** A key where there is no room for a table, or for those who like cards better. */
export const ApiKeyCard = memo(function ApiKeyCard(props: ApiKeyCardProps) {
  const { apiKey, groupsVisible, acting, batchMode, selected, expanded, actions } = props
  const { t } = useI18n()
  const state = apiKeyDisplayStatus(apiKey)
  const group = groupsVisible ? apiKey.modelGroup : null
  const toggle = () => props.onToggleExpanded(apiKey.id)
  return (
    <section
      className={classes('qc-card qc-keycard', state !== 'active' && 'is-off')}
      aria-label={`API Key ${apiKey.name}`}
    >
      <header>
        {batchMode && (
          <Checkbox
            aria-label={t('选择「{name}」', { name: apiKey.name })}
            checked={selected}
            onChange={() => props.onToggleSelect(apiKey.id)}
          >
            {null}
          </Checkbox>
        )}
        <h2>
          <button type="button" aria-expanded={expanded} onClick={toggle}>
            <KeyState state={state} dotOnly />
            <span className="qc-ellipsis">{apiKey.name}</span>
            {group && (
              <Chip tone={group.available ? 'neutral' : 'warn'}>
                {group.available ? <GroupTitle group={group} /> : t('分组已失效')}
              </Chip>
            )}
            {state !== 'active' && (
              <Chip tone={API_KEY_STATUS_CHIPS[state]}>{t(API_KEY_STATUS_LABELS[state])}</Chip>
            )}
          </button>
        </h2>
        <IconButton label={t('删除「{name}」', { name: apiKey.name })} onClick={() => actions.remove(apiKey)}>
          <Trash2 size={17} className="qc-icon" />
        </IconButton>
      </header>
      {group && !group.available && (
        <Banner tone="warn">
          {t('这把 Key 绑定的分组已停用或已取消授权，当前无法调用。')}{' '}
          <button type="button" className="is-action" onClick={() => actions.edit(apiKey)}>
            {t('重新选择分组')}
          </button>
        </Banner>
      )}
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the name above is the button for it */}
      <div
        className="qc-copy"
        onClick={event => {
          if (event.target instanceof Element && !event.target.closest('button')) toggle()
        }}
      >
        <code>
          {apiKey.prefix}••••••••{apiKey.suffix}
          {apiKey.lastUsedAt && <small>{t('最近用 {d}', { d: formatShortDate(apiKey.lastUsedAt) })}</small>}
        </code>
        <IconButton label={t('查看密钥')} onClick={() => actions.reveal(apiKey)}>
          <Eye size={17} className="qc-icon" />
        </IconButton>
        <IconButton label={t('复制密钥')} onClick={() => actions.copySecret(apiKey)}>
          <Copy size={16} className="qc-icon" />
        </IconButton>
        <ChevronDown size={15} className={classes('qc-icon qc-muted', expanded && 'is-turned')} />
      </div>
      <KeyCardStats apiKey={apiKey} isActive={state === 'active'} />
      {expanded && <Details apiKey={apiKey} />}
      <div className="qc-keydo">
        <button type="button" onClick={() => actions.edit(apiKey)}>
          {t('编辑')}
        </button>
        <a href={keyUsageHref(apiKey)}>{t('用量')}</a>
        {actions.importToTool && (
          <button
            type="button"
            title={t(IMPORT_HINTS[state])}
            disabled={state !== 'active'}
            onClick={() => actions.importToTool?.(apiKey)}
          >
            {t('导入')}
          </button>
        )}
        {isApiKeyLive(apiKey) && (
          <>
            <button type="button" onClick={() => actions.rotate(apiKey)}>
              {t('轮换')}
            </button>
            <button type="button" className="is-danger" onClick={() => actions.disable(apiKey)}>
              {t('禁用')}
            </button>
          </>
        )}
        {apiKey.status === 'disabled' && (
          <button type="button" disabled={acting} onClick={() => actions.enable(apiKey)}>
            {t('重新启用')}
          </button>
        )}
      </div>
    </section>
  )
})

function Details({ apiKey }: { apiKey: ApiKey }) {
  const { t } = useI18n()
  const { requestCount, rpmLimit, allowedModels, expiresAt, createdAt, lastUsedAt } = apiKey
  const facts = [
    requestCount != null && t('累计 {n} 次调用', { n: requestCount }),
    rpmLimit && rpmLimit !== DEFAULT_RPM && t('每分钟限 {n} 次', { n: rpmLimit }),
    allowedModels?.length && t('限 {n} 个模型', { n: allowedModels.length }),
    expiresAt && t('有效期至 {time}', { time: formatDateTime(expiresAt) }),
    t('创建于 {time}', { time: formatDateTime(createdAt) }),
    lastUsedAt && t('最近使用 {time}', { time: formatDateTime(lastUsedAt) }),
  ]
  return <p className="qc-keydetail">{facts.map(fact => fact && <span key={fact}>{fact}</span>)}</p>
}
