import { Funnel, RefreshCw, X } from 'lucide-react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useKept } from '../../../shell/kit/data/useKept'
import { Checkbox, IconButton, Select, Spinner } from '../../../shell/kit/ui'
import { SearchWithButton } from '../../shared/SearchWithButton'
import './feedToolbar.css'
import { ACTION_FILTER_OPTIONS, KIND_FILTER_OPTIONS } from './moderationTables'
import type { MonitorFeed } from './useMonitorFeed'

export function FeedToolbar({ feed }: { readonly feed: MonitorFeed }) {
  const { t } = useI18n()
  const { filter, narrow } = feed
  const [text, setText] = useKept('text', '')
  const search = (text: string) => narrow({ query: text.trim() })
  return (
    <div className="qc-toolbar qc-feed-bar">
      <SearchWithButton
        label={t('搜索')}
        placeholder={t('搜内容、邮箱或昵称')}
        text={text}
        onChange={setText}
        onSearch={search}
      />
      {filter.userId && (
        <button
          type="button"
          className="qc-feed-user"
          aria-label={t('清除用户筛选')}
          title={t('清除用户筛选')}
          onClick={() => narrow({ userId: '', userLabel: '' })}
        >
          <Funnel size={14} className="qc-icon" />
          <span>{filter.userLabel}</span>
          <X size={14} className="qc-icon" />
        </button>
      )}
      <i className="qc-spacer" />
      <Select
        small
        className="qc-feed-pick"
        aria-label={t('按类型筛选')}
        value={filter.kind}
        options={KIND_FILTER_OPTIONS.map(option => ({ ...option, label: t(option.label) }))}
        onChange={kind => narrow({ kind })}
      />
      <Select
        small
        className="qc-feed-pick"
        aria-label={t('按处置筛选')}
        value={filter.action}
        options={ACTION_FILTER_OPTIONS.map(option => ({ ...option, label: t(option.label) }))}
        onChange={action => narrow({ action })}
      />
      <span className="qc-feed-live">
        <Checkbox checked={feed.isLive} onChange={feed.setIsLive}>
          {t('30 秒自动刷新')}
        </Checkbox>
        <IconButton small label={t('立即刷新')} onClick={feed.refresh}>
          {feed.first.status === 'loading' ? (
            <Spinner size={16} />
          ) : (
            <RefreshCw size={16} className="qc-icon" />
          )}
        </IconButton>
      </span>
    </div>
  )
}
