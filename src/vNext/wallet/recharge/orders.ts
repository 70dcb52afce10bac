import type { ErrorCode } from '../../core/api/errorCodes'
import type {
  RechargeChannelId,
  RechargeOrder,
  RechargeOrderPayment,
  RechargeOrderStatus,
} from '../../core/api/types'

/** The id is what the backend filters by; the empty one asks for every order. */
export const ORDER_STATUS_FILTERS = [
  { id: '', label: '全部' },
  { id: 'pending', label: '待支付' },
  { id: 'paid', label: '已到账' },
  { id: 'expired', label: '已过期' },
] as const satisfies readonly { id: RechargeOrderStatus | ''; label: string }[]

/** Text keys for the second line of a payment channel. */
export const PAY_CHANNEL_HINTS: Readonly<Record<RechargeChannelId, string>> = {
  xunhu: '微信内或手机浏览器均可支付',
  zpay: '跳转支付宝完成付款',
}

const STATUS_TEXTS = new Map<string, string>([
  ['pending', '待支付'],
  ['paid', '已到账'],
  ['expired', '已过期'],
])

/** The text key of a state. */
export const orderStatusText = (status: string): string => STATUS_TEXTS.get(status) ?? '已关闭'

export const canRepayOrder = ({ status, canRepay }: Pick<RechargeOrder, 'status' | 'canRepay'>): boolean =>
  (status === 'pending' || status === 'expired') && canRepay

/** Whether the payment link is so old that it may no longer open. */
export const isOrderStale = ({ stale }: Pick<RechargeOrderPayment, 'stale'>): boolean => stale

export interface RechargeOrderErrorInfo {
  /** A text key; empty where the error's own message says it best. */
  readonly message: string
  /** The list of orders is out of date and must be loaded again. */
  readonly reorder: boolean
}

const ORDER_ERRORS = new Map<ErrorCode, RechargeOrderErrorInfo>([
  ['RECHARGE_ORDER_NOT_PAYABLE', { message: '这笔订单已经不能支付了，请刷新查看最新状态', reorder: true }],
  ['RECHARGE_ORDER_NO_PAY_URL', { message: '这笔订单没有可用的支付链接，请重新下单', reorder: true }],
])

export const rechargeOrderErrorInfo = (code: ErrorCode): RechargeOrderErrorInfo =>
  ORDER_ERRORS.get(code) ?? { message: '', reorder: false }
