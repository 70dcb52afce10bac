import {
  Ban,
  ChartNoAxesColumn,
  CirclePlay,
  Copy,
  Eye,
  MonitorDown,
  Pencil,
  RefreshCw,
  Trash2,
} from 'lucide-react'
import { memo } from 'react'
import type { ApiKey, Model } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney, NO_VALUE } from '../../../shell/kit/format'
import { Checkbox, classes, IconButton } from '../../../shell/kit/ui'
import { KeyState } from '../KeyState'
import { apiKeyDisplayStatus, isApiKeyLive, isStaleKey } from '../keyStates'
import {
  expirySummary,
  formatShortDate,
  formatYuanShort,
  ipLimitSummary,
  keyQuotaSummary,
  type LimitSummary,
  modelLimitSummary,
} from '../keySummaries'
import { UsageMeter } from '../UsageMeter'
import { GroupTitle } from './GroupTitle'
import { IMPORT_HINTS, type KeyActions, keyUsageHref } from './keyActions'

interface KeyRowProps {
  readonly apiKey: ApiKey
  /** Its place in the table, which has only those rows that are near the view; the headings are the first. */
  readonly rowIndex: number
  readonly selected: boolean
  readonly onToggleSelect: (keyId: string) => void
  readonly groupsVisible: boolean
  readonly acting: boolean
  readonly actions: KeyActions
  readonly findModel: (modelId: string) => Model | undefined
}

/** A key as a row; selecting one draws no other again. */
export const KeyRow = memo(function KeyRow(props: KeyRowProps) {
  const { apiKey, rowIndex, selected, onToggleSelect, groupsVisible, acting, actions, findModel } = props
  const { t } = useI18n()
  const state = apiKeyDisplayStatus(apiKey)
  const modelNames = (apiKey.allowedModels ?? []).map(id => findModel(id)?.displayName ?? id)
  return (
    <tr aria-rowindex={rowIndex} className={state === 'active' ? undefined : 'is-off'}>
      <td>
        <Checkbox
          aria-label={t('选择「{name}」', { name: apiKey.name })}
          checked={selected}
          onChange={() => onToggleSelect(apiKey.id)}
        >
          {null}
        </Checkbox>
      </td>
      <td>
        <b className="qc-keyname" title={apiKey.name}>
          {apiKey.name}
        </b>
      </td>
      <td>
        <KeyState state={state} />
      </td>
      <td className="qc-keycode">
        <code>{apiKey.prefix}</code>
        <span>
          <code>••••{apiKey.suffix}</code>
          <IconButton label={t('查看密钥')} onClick={() => actions.reveal(apiKey)}>
            <Eye size={15} className="qc-icon" />
          </IconButton>
          <IconButton label={t('复制密钥')} onClick={() => actions.copySecret(apiKey)}>
            <Copy size={14} className="qc-icon" />
          </IconButton>
        </span>
      </td>
      {actions.importToTool && (
        <td title={t(IMPORT_HINTS[state])}>
          <IconButton
            label={t('导入')}
            title={undefined}
            disabled={state !== 'active'}
            onClick={() => actions.importToTool?.(apiKey)}
          >
            <MonitorDown size={15} className="qc-icon" />
          </IconButton>
        </td>
      )}
      <td className="qc-num is-wrap">
        <Quota apiKey={apiKey} />
      </td>
      {groupsVisible && (
        <td className="is-wrap">
          <Group apiKey={apiKey} />
        </td>
      )}
      <td className="is-wrap">
        <Limit
          limit={modelLimitSummary(apiKey.allowedModels)}
          entries={modelNames}
          onOpen={() => actions.showDetail(apiKey)}
        />
      </td>
      <td className="is-wrap">
        <Limit
          limit={ipLimitSummary(apiKey.allowedIps)}
          entries={apiKey.allowedIps ?? []}
          onOpen={() => actions.showDetail(apiKey)}
        />
      </td>
      <td className="qc-num is-wrap">
        <LastUse at={apiKey.lastUsedAt} />
      </td>
      <td className="qc-num is-wrap">
        <Expiry at={apiKey.expiresAt} />
      </td>
      <td>
        <RowActions apiKey={apiKey} acting={acting} actions={actions} />
      </td>
    </tr>
  )
})

function Quota({ apiKey }: { apiKey: ApiKey }) {
  const { t } = useI18n()
  const { spent, totalLimit, sub, bar } = keyQuotaSummary(apiKey)
  const today = sub?.today == null ? NO_VALUE : formatMoney(sub.today)
  return (
    <>
      {totalLimit === null
        ? t('累计 {v} · 不限', { v: formatMoney(spent) })
        : t('累计 {v} / 限 {l}', { v: formatMoney(spent), l: formatYuanShort(totalLimit) })}
      {bar && <UsageMeter {...bar} />}
      {sub && (
        <small>
          {sub.daily === null
            ? t('今日 {v} · 不限', { v: today })
            : t('今日 {v} / 限 {l}', { v: today, l: formatYuanShort(sub.daily) })}
        </small>
      )}
    </>
  )
}

function Group({ apiKey: { modelGroup } }: { apiKey: ApiKey }) {
  const { t } = useI18n()
  if (!modelGroup) return <span className="qc-muted">{t('跟随账号')}</span>
  return modelGroup.available ? (
    <GroupTitle group={modelGroup} />
  ) : (
    <span className="is-bad">{t('分组已失效')}</span>
  )
}

interface LimitProps {
  readonly limit: LimitSummary
  readonly entries: readonly string[]
  readonly onOpen: () => void
}

function Limit({ limit, entries, onOpen }: LimitProps) {
  const { t } = useI18n()
  if (limit.kind === 'unknown') return <span className="qc-muted">{NO_VALUE}</span>
  return (
    <button type="button" className="qc-cell" title={entries.join(t('、')) || undefined} onClick={onOpen}>
      {limit.kind === 'count' ? t('{n} 个', { n: limit.n }) : t('不限')}
    </button>
  )
}

function LastUse({ at }: { at: string | null }) {
  const { t } = useI18n()
  if (!at) return <span className="qc-muted">{NO_VALUE}</span>
  if (!isStaleKey(at)) return formatShortDate(at)
  return (
    <span className="is-warn" title={t('超过 30 天未使用，若不再需要建议停用')}>
      {formatShortDate(at)}
    </span>
  )
}

function Expiry({ at }: { at: string | null }) {
  const { t } = useI18n()
  const expiry = expirySummary(at)
  if (expiry.kind === 'never' || !at) return <span className="qc-muted">{t('永久')}</span>
  if (expiry.kind === 'expired') return <span className="is-warn">{t('已过期')}</span>
  if (!expiry.warn) return formatShortDate(at)
  return (
    <span className="is-warn" title={t('{n} 天后到期', { n: expiry.daysLeft })}>
      {formatShortDate(at)}
    </span>
  )
}

function RowActions({ apiKey, acting, actions }: Pick<KeyRowProps, 'apiKey' | 'acting' | 'actions'>) {
  const { t } = useI18n()
  const isLive = isApiKeyLive(apiKey)
  return (
    <span className="qc-keyacts">
      <IconButton label={t('编辑')} onClick={() => actions.edit(apiKey)}>
        <Pencil size={15} className="qc-icon" />
      </IconButton>
      <a className="qc-iconbtn" href={keyUsageHref(apiKey)} aria-label={t('用量')} title={t('用量')}>
        <ChartNoAxesColumn size={15} className="qc-icon" />
      </a>
      <IconButton label={t('轮换')} disabled={!isLive} onClick={() => actions.rotate(apiKey)}>
        <RefreshCw size={15} className="qc-icon" />
      </IconButton>
      {apiKey.status === 'disabled' ? (
        <IconButton label={t('重新启用')} disabled={acting} onClick={() => actions.enable(apiKey)}>
          <CirclePlay size={15} className="qc-icon" />
        </IconButton>
      ) : (
        <IconButton
          label={t('禁用')}
          className={classes(isLive && 'is-danger')}
          disabled={!isLive}
          onClick={() => actions.disable(apiKey)}
        >
          <Ban size={15} className="qc-icon" />
        </IconButton>
      )}
      <IconButton label={t('删除')} onClick={() => actions.remove(apiKey)}>
        <Trash2 size={15} className="qc-icon" />
      </IconButton>
    </span>
  )
}
