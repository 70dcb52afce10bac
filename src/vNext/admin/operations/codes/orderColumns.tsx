import type { AdminRechargeOrder, RechargeChannelId, RechargeOrderStatus } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { translate } from '../../../core/i18n/translate'
import { formatDateTime, formatMoney } from '../../../shell/kit/format'
import { routeHref } from '../../../shell/kit/routing/route'
import { Chip, type ChipTone, type Column } from '../../../shell/kit/ui'

export const ADMIN_ORDER_STATUS_FILTERS = [
  { value: '', label: '全部状态' },
  { value: 'pending', label: '待支付' },
  { value: 'paid', label: '已入账' },
  { value: 'expired', label: '已过期' },
] as const satisfies readonly { value: RechargeOrderStatus | ''; label: string }[]

export type OrderStatusFilter = (typeof ADMIN_ORDER_STATUS_FILTERS)[number]['value']

const ADMIN_ORDER_STATUS_CHIPS = {
  pending: { label: '待支付', tone: 'warn' },
  paid: { label: '已入账', tone: 'neutral' },
  expired: { label: '已过期', tone: 'neutral' },
  canceled: { label: '已取消', tone: 'neutral' },
} as const satisfies Record<RechargeOrderStatus, { label: string; tone: ChipTone }>

const PAYMENT_CHANNEL_LABELS = {
  xunhu: '微信支付',
  zpay: '支付宝',
} as const satisfies Record<RechargeChannelId, string>

export const customerName = ({ user }: AdminRechargeOrder): string => user.displayName || user.email

export const RECHARGE_ORDER_COLUMNS: readonly Column<AdminRechargeOrder>[] = [
  {
    id: 'number',
    label: '单号',
    place: 'sub',
    cell: ({ orderNo }) => <code className="qc-admin-code">{orderNo}</code>,
  },
  {
    id: 'user',
    label: 'act.thUser',
    place: 'title',
    wrap: true,
    cell: order => (
      <>
        <CustomerLink order={order} />
        <small>
          {order.user.memberNo && `#${order.user.memberNo} · `}
          {order.user.email}
        </small>
      </>
    ),
    inCard: order => <CustomerLink order={order} />,
    words: customerName,
  },
  {
    id: 'paid',
    label: '实付',
    numeric: true,
    cell: ({ paidAmountMicrounits }) => formatMoney(paidAmountMicrounits),
  },
  {
    id: 'credited',
    label: '到账',
    numeric: true,
    cell: ({ paidAmountMicrounits: paid, creditAmountMicrounits: credited }) => (
      <span className={credited === paid ? undefined : 'qc-order-bonus'}>{formatMoney(credited)}</span>
    ),
  },
  {
    id: 'channel',
    label: '通道',
    cell: ({ channel, channelTransactionNo }) => (
      <span title={channelTransactionNo ?? undefined}>
        <Chip tone="neutral">{channelLabel(channel)}</Chip>
      </span>
    ),
    inCard: ({ channel }) => channelLabel(channel),
  },
  {
    id: 'status',
    label: '状态',
    place: 'state',
    cell: ({ status }) => <OrderStatusChip status={status} />,
  },
  {
    id: 'time',
    label: '时间',
    cell: ({ createdAt, paidAt }) => (
      <time
        className="qc-order-time"
        dateTime={createdAt}
        title={paidAt ? translate('入账于 {time}', { time: formatDateTime(paidAt) }) : undefined}
      >
        {formatDateTime(createdAt)}
      </time>
    ),
  },
]

/** Channels and states that came after this version show as the backend calls them. */
const channelLabel = (channel: string): string =>
  Object.hasOwn(PAYMENT_CHANNEL_LABELS, channel)
    ? translate(PAYMENT_CHANNEL_LABELS[channel as RechargeChannelId])
    : channel

function OrderStatusChip({ status }: { readonly status: RechargeOrderStatus }) {
  const { t } = useI18n()
  const chip = Object.hasOwn(ADMIN_ORDER_STATUS_CHIPS, status) ? ADMIN_ORDER_STATUS_CHIPS[status] : null
  return <Chip tone={chip?.tone ?? 'neutral'}>{chip ? t(chip.label) : status}</Chip>
}

/** Leads to what happened in the customer's wallet: the first question after "I have paid". */
function CustomerLink({ order }: { readonly order: AdminRechargeOrder }) {
  const { t } = useI18n()
  return (
    <a
      className="qc-order-customer"
      href={routeHref('/admin/ledger', { userId: order.user.id })}
      title={t('账单流水')}
    >
      <b>{customerName(order)}</b>
    </a>
  )
}
