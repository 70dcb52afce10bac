import type { QichuanApi } from '../../core/api/QichuanApi'
import type { LedgerEntry, MyInvite, RechargeChannelId, RechargeOrder } from '../../core/api/types'
import { API_ERROR_CODES } from '../../core/errors'
import type { DemoContext } from '../engine/context'
import { businessDay, DAY_MS } from '../engine/days'
import { refusal } from '../engine/errors'
import { EMPTY_PAGE, newestFirst, pageByOffset } from '../engine/paging'
import { LEDGER_FILTER_TYPES } from '../shared/constants'
import { isChosen, madeWithin } from '../shared/filters'
import { changeWallet } from '../shared/money'
import { listedOrder } from '../shared/rechargeOrders'
import { referralActivity } from '../shared/views'
import {
  CHANNEL_LABELS,
  demoRechargePackages,
  demoRedeemLedgerEntry,
  demoWalletAfterRedeem,
} from '../state/seeds/money'
import { demoRechargeCode } from '../state/seeds/people'
import { checkinOfToday, checkinStatusView, isCheckinOpen } from './rewards/checkins'
import { inviteShareText } from './rewards/inviteShareText'

/** A simulated payment is through at this question for it. */
const PAID_AT_POLL = 2

const CHANNELS = Object.entries(CHANNEL_LABELS).map(([id, label]) => ({ id: id as RechargeChannelId, label }))

const INVITEES: readonly MyInvite['invitees'][number][] = [
  { displayName: '林间小满', joinedAt: '2026-07-12T09:30:00.000Z' },
  { displayName: '阿澄', joinedAt: '2026-07-14T14:02:00.000Z' },
]

const payUrl = (orderNo: string) => `https://pay.invalid/mock-pay?order=${encodeURIComponent(orderNo)}`
const yuan = (microunits: number) => (microunits / 1_000_000).toFixed(2)

function filterOf({ type }: LedgerEntry): string {
  return LEDGER_FILTER_TYPES.find(own => own === type) ?? 'other'
}

/** Balance, recharges, daily check-in and the user's own invitation. */
export function createWalletDomain(context: DemoContext) {
  const { state, clock, nowText, read, writeOnce } = context

  function settleOrder(orderNo: string, creditMicrounits: number) {
    state.userRechargeOrders = state.userRechargeOrders.map(order =>
      order.orderNo === orderNo ? { ...order, status: 'paid', canRepay: false, paidAt: nowText() } : order,
    )
    changeWallet(context, { availableMicrounits: creditMicrounits })
  }

  return {
    wallet: {
      get: () => read(() => state.wallet),

      transactions: query =>
        read(
          () => {
            const isInTime = madeWithin(query ?? {})
            const entries = state.ledger.filter(
              entry => isInTime(entry) && isChosen(query?.type, filterOf(entry)),
            )
            return pageByOffset(newestFirst(entries), query, 4)
          },
          { emptyValue: EMPTY_PAGE },
        ),

      redeem: (code, key) =>
        writeOnce('wallet.redeem', key, { code }, () => {
          const refuse = (message: string) => refusal(409, API_ERROR_CODES.RECHARGE_CODE_INVALID, message)
          if (code.trim().toUpperCase() !== demoRechargeCode) throw refuse('充值码无效或已被使用')
          if (state.redeemed) throw refuse('该充值码已被使用')
          state.redeemed = true
          state.wallet = { ...demoWalletAfterRedeem }
          state.ledger = [{ ...demoRedeemLedgerEntry }, ...state.ledger]
          return { transaction: demoRedeemLedgerEntry, wallet: state.wallet }
        }),

      rechargeOptions: () =>
        read(() => ({ channels: [...CHANNELS], packages: [...demoRechargePackages] }), {
          emptyValue: { channels: [], packages: [] },
        }),

      rechargeOrders: query =>
        read(
          () => {
            const orders = state.userRechargeOrders
              .map(order => listedOrder(order, clock.now()))
              .filter(({ status }) => isChosen(query?.status, status))
            return pageByOffset(newestFirst(orders), query, 10)
          },
          { emptyValue: EMPTY_PAGE },
        ),

      createRechargeOrder: (input, key) =>
        writeOnce('wallet.recharge-order.create', key, input, () => {
          const { packageId, channel } = input
          const pack = demoRechargePackages.find(({ id }) => id === packageId)
          if (!pack) throw refusal(404, API_ERROR_CODES.NOT_FOUND, '充值档位不存在或已下架')

          const orderNo = `QC${String(state.rechargeOrders.size + 1).padStart(6, '0')}MOCK`
          state.rechargeOrders.set(orderNo, { pack, polls: 0, channel, credited: false })
          const order: RechargeOrder = {
            orderNo,
            status: 'pending',
            channel,
            channelLabel: CHANNEL_LABELS[channel],
            displayPaid: pack.displayPaid,
            displayCredit: pack.displayCredit,
            canRepay: true,
            createdAt: nowText(),
            paidAt: null,
          }
          state.userRechargeOrders = [order, ...state.userRechargeOrders]
          return {
            orderNo,
            payUrl: payUrl(orderNo),
            paidAmount: yuan(pack.paidAmountMicrounits),
            creditAmount: yuan(pack.creditAmountMicrounits),
          }
        }),

      rechargeOrderPayment: orderNo =>
        read(() => {
          const order = state.userRechargeOrders.find(known => known.orderNo === orderNo)
          if (!order) throw refusal(404, API_ERROR_CODES.NOT_FOUND, '充值订单不存在')
          if (order.status !== 'pending') {
            throw refusal(409, 'RECHARGE_ORDER_NOT_PAYABLE', '该订单不在待支付状态')
          }
          if (!order.canRepay) {
            throw refusal(409, 'RECHARGE_ORDER_NO_PAY_URL', '该订单没有可用的支付链接，请重新下单')
          }
          const { displayPaid, displayCredit } = order
          return {
            orderNo,
            payUrl: payUrl(orderNo),
            displayPaid,
            displayCredit,
            stale: clock.now() - Date.parse(order.createdAt) > DAY_MS,
          }
        }),

      rechargeOrder: orderNo =>
        read(() => {
          const payment = state.rechargeOrders.get(orderNo)
          if (!payment) throw refusal(404, API_ERROR_CODES.NOT_FOUND, '订单不存在')
          const { displayPaid, displayCredit, creditAmountMicrounits } = payment.pack
          payment.polls += 1
          if (payment.polls < PAID_AT_POLL) {
            return { orderNo, status: 'pending', displayPaid, displayCredit, wallet: null }
          }
          if (!payment.credited) {
            payment.credited = true
            settleOrder(orderNo, creditAmountMicrounits)
          }
          return { orderNo, status: 'paid', displayPaid, displayCredit, wallet: state.wallet }
        }),
    },

    checkin: {
      status: () => read(() => checkinStatusView(state, clock.now())),

      // The day is part of the request: a key of yesterday cannot claim today.
      claim: key =>
        writeOnce('checkin.claim', key, { day: businessDay(clock.now()) }, () => {
          const now = clock.now()
          const status = checkinStatusView(state, now)
          if (status.checkedToday) {
            return { granted: true, alreadyChecked: true, reason: null, ...status, wallet: state.wallet }
          }
          if (!isCheckinOpen(state)) {
            return { granted: false, alreadyChecked: false, reason: 'disabled', ...status }
          }
          const record = checkinOfToday(state, now)
          const { amountMicrounits } = record
          state.checkins = [...state.checkins, record]
          const wallet = changeWallet(context, { availableMicrounits: amountMicrounits })
          return {
            granted: true,
            alreadyChecked: false,
            reason: null,
            amountMicrounits,
            ...checkinStatusView(state, now),
            wallet,
          }
        }),
    },

    invites: {
      mine: () =>
        read(scenario => ({
          code: demoRechargeCode,
          maxUses: 200,
          ...(scenario === 'empty' ? { uses: 0, invitees: [] } : { uses: 2, invitees: [...INVITEES] }),
          shareText: inviteShareText(state.referralConfig, demoRechargeCode),
          activity: referralActivity(state),
        })),
    },
  } satisfies Pick<QichuanApi, 'wallet' | 'checkin' | 'invites'>
}
