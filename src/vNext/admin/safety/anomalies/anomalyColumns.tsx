import type { Anomaly } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime, formatDuration, NO_VALUE } from '../../../shell/kit/format'
import { routeHref } from '../../../shell/kit/routing/route'
import { buttonClass, Chip, type Column } from '../../../shell/kit/ui'
import { Breakable } from '../../shared/Breakable'
import { REQUEST_SOURCE_LABELS } from '../../shared/requestSources'
import { CopyRequestId } from './CopyRequestId'

const TIME: Column<Anomaly> = {
  id: 'time',
  label: '时间',
  place: 'sub',
  cell: ({ createdAt }) => <span className="qc-num">{formatDateTime(createdAt)}</span>,
}

const REQUEST: Column<Anomaly> = {
  id: 'request',
  label: '请求 ID',
  cell: ({ requestId }) => (
    <span className="qc-anomalies-request">
      <code className="qc-admin-code" title={requestId}>
        {requestId}
      </code>
      <CopyRequestId id={requestId} />
    </span>
  ),
}

const MODEL: Column<Anomaly> = {
  id: 'model',
  label: '模型',
  cell: ({ modelId, modelDisplayName }) =>
    modelDisplayName === modelId ? (
      <code className="qc-admin-code">{modelId}</code>
    ) : (
      <span className="qc-anomalies-name" title={modelDisplayName}>
        {modelDisplayName}
      </span>
    ),
}

const SOURCE: Column<Anomaly> = {
  id: 'source',
  label: '来源',
  cell: ({ source }) => (
    <Chip tone="neutral">
      <SourceName source={source} />
    </Chip>
  ),
  inCard: ({ source }) => <SourceName source={source} />,
}

const DURATION: Column<Anomaly> = {
  id: 'duration',
  label: '耗时',
  numeric: true,
  cell: ({ durationMs }) => durationMs !== null && formatDuration(durationMs),
  inCard: ({ durationMs }) => (durationMs === null ? NO_VALUE : formatDuration(durationMs)),
}

export const ANOMALY_COLUMNS: readonly Column<Anomaly>[] = [
  TIME,
  REQUEST,
  {
    id: 'user',
    label: 'aop.thUser',
    cell: ({ user }) => (
      <>
        <b className="qc-anomalies-name" title={user.email}>
          {user.displayName || user.email}
        </b>
        {user.memberNo && <small>#{user.memberNo}</small>}
        <UsageLink email={user.email} className="qc-anomalies-usage" />
      </>
    ),
  },
  MODEL,
  SOURCE,
  {
    id: 'error',
    label: '错误码',
    wrap: true,
    cell: ({ errorCode, status }) => (
      <span className="qc-anomalies-error">
        {errorCode ? (
          <code className="qc-admin-code is-danger">
            <Breakable text={errorCode} />
          </code>
        ) : (
          <span className="qc-dim">{NO_VALUE}</span>
        )}
        {status === 'succeeded' && <UnbilledChip />}
      </span>
    ),
  },
  DURATION,
]

export const ANOMALY_CARD_COLUMNS: readonly Column<Anomaly>[] = [
  {
    id: 'user',
    label: 'aop.thUser',
    place: 'title',
    cell: ({ user }) => `${user.displayName || user.email}${user.memberNo ? ` #${user.memberNo}` : ''}`,
  },
  TIME,
  {
    id: 'error',
    label: '错误码',
    place: 'state',
    cell: ({ errorCode }) => (
      <Chip tone="danger">{errorCode ? <Breakable text={errorCode} /> : NO_VALUE}</Chip>
    ),
    words: ({ errorCode }) => errorCode ?? '',
  },
  { id: 'nature', label: '性质', cell: ({ status }) => status === 'succeeded' && <UnbilledNature /> },
  MODEL,
  SOURCE,
  DURATION,
  REQUEST,
  {
    id: 'usage',
    label: '查看使用明细',
    place: 'line',
    cell: ({ user }) => <UsageLink email={user.email} className={buttonClass({ small: true })} />,
  },
]

function SourceName({ source }: { readonly source: string }) {
  const { t } = useI18n()
  return t(REQUEST_SOURCE_LABELS[source] ?? source)
}

function UnbilledChip() {
  const { t } = useI18n()
  return <Chip tone="warn">{t('已交付未收到钱')}</Chip>
}

function UnbilledNature() {
  const { t } = useI18n()
  return <span className="is-warn">{t('已交付未收到钱（平台吸收成本）')}</span>
}

function UsageLink({ email, className }: { readonly email: string; readonly className: string }) {
  const { t } = useI18n()
  return (
    <a className={className} href={routeHref('/admin/usage', { user: email })}>
      {t('查看使用明细')}
    </a>
  )
}
