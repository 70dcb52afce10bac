/*
 * Makes batches of recharge codes, lists and disables them, and lists and credits online recharge
 * orders. A stored batch holds amounts and counts but no codes: the full codes appear once, in the
 * answer that creates them, and later listings rebuild masked rows from the counts. Batches live
 * in `state.batches` and orders in `state.adminRechargeOrders`. Changes put a new object into a
 * new array instead of editing the old one, and lookups that fail throw before anything is
 * written.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { RechargeCode, RechargeCodeBatch } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { HOUR_MS } from '../../engine/days'
import { refusal } from '../../engine/errors'
import { randomCode, randomUuid } from '../../engine/ids'
import { EMPTY_PAGE, newestFirst, pageByOffset } from '../../engine/paging'
import { isChosen } from '../../shared/filters'
import { listedOrder } from '../../shared/rechargeOrders'

const PAGE_SIZE = 10

/** Recharge codes and online recharge orders. */
export function rechargeOperations({ state, clock, nowText, write, writeOnce, adminRead }: DemoContext) {
  // Throws instead of returning undefined, so callers can use the batch straight away.
  function findBatch(batchId: string): RechargeCodeBatch {
    const batch = state.batches.find(({ id }) => id === batchId)
    if (!batch) throw refusal(404, 'RECHARGE_BATCH_NOT_FOUND', '充值码批次不存在')
    return batch
  }

  /** Codes are not kept, so their ends are new each time; the first ones count as used. */
  function maskedCode(batch: RechargeCodeBatch, index: number): RechargeCode {
    // The counts split the indexes into three runs: redeemed, then disabled, then still open. With
    // quantity 5, two redeemed and one disabled, codes 0 and 1 are redeemed, 2 is disabled, and 3
    // and 4 are open.
    const isRedeemed = index < batch.redeemedCount
    const isDisabled = !isRedeemed && index < batch.redeemedCount + batch.disabledCount
    // Redeemers are dealt out in turn, starting again when the users run out. `Math.max` avoids a
    // remainder by zero; with no users the lookup gives undefined and the redeemer fields become
    // null.
    const redeemer = isRedeemed ? state.adminUsers[index % Math.max(1, state.adminUsers.length)] : undefined
    // The id stays the same between reads, unlike prefix and suffix. Code 0 was redeemed one hour
    // ago, code 1 two hours ago, and so on. No time of disabling is stored, so the batch's
    // creation time serves.
    return {
      id: `${batch.id}-code-${index}`,
      prefix: `QC-R-${randomCode(3)}`,
      suffix: randomCode(4),
      amountMicrounits: batch.amountMicrounits,
      createdAt: batch.createdAt,
      expiresAt: batch.expiresAt,
      redeemedAt: isRedeemed ? new Date(clock.now() - (index + 1) * HOUR_MS).toISOString() : null,
      redeemedByUserId: redeemer?.id ?? null,
      redeemedByEmail: redeemer?.email ?? null,
      redeemedByDisplayName: redeemer?.displayName ?? null,
      disabledAt: isDisabled ? batch.createdAt : null,
    }
  }

  return {
    createRechargeCodes: (input, key) =>
      writeOnce('admin.recharge-codes.create', key, input, () => {
        const { amountMicrounits, bonusMultiplier, quantity } = input
        // An explicit price wins, even 0; next comes the price worked out from the multiplier, and
        // last the face value. For an amount of 10,000,000 and a multiplier of 1.25 the price is
        // 8,000,000.
        const paidAmountMicrounits =
          input.paidAmountMicrounits ??
          (bonusMultiplier ? Math.round(amountMicrounits / bonusMultiplier) : amountMicrounits)
        // In ten-thousandths. Codes that are given away have no multiplier.
        const ratio = paidAmountMicrounits
          ? Math.round((amountMicrounits / paidAmountMicrounits) * 10_000)
          : null
        // `ratio &&` passes the null of a free batch on to both multipliers instead of turning it
        // into 0. A ratio of 12,500 is stored as 1,250,000 micros and as 1.25.
        const batch: RechargeCodeBatch = {
          id: randomUuid(),
          amountMicrounits,
          paidAmountMicrounits,
          multiplierMicros: ratio && ratio * 100,
          multiplier: ratio && ratio / 10_000,
          quantity,
          redeemedCount: 0,
          disabledCount: 0,
          expiresAt: input.expiresAt ?? null,
          note: input.note?.trim() || null,
          createdAt: nowText(),
        }
        // Put in front because the batch list is paged in stored order, without sorting.
        state.batches = [batch, ...state.batches]
        // Made after the batch is stored and added to the answer only, so these codes cannot be
        // read again.
        const codes = Array.from({ length: quantity }, () => `QC-${randomCode(4)}-${randomCode(4)}`)
        return { ...batch, codes }
      }),

    rechargeCodeBatches: query =>
      adminRead(() => pageByOffset(state.batches, query, PAGE_SIZE), { emptyValue: EMPTY_PAGE }),

    rechargeCodeBatchCodes: batchId =>
      adminRead(
        () => {
          const batch = findBatch(batchId)
          return { items: Array.from({ length: batch.quantity }, (_, index) => maskedCode(batch, index)) }
        },
        { emptyValue: { items: [] } },
      ),

    disableRechargeCodeBatch: batchId =>
      write(() => {
        const { quantity, redeemedCount, disabledCount: alreadyDisabledCount } = findBatch(batchId)
        // Whatever is not redeemed ends up disabled, but the answer counts only the newly
        // disabled. With 10 codes, 3 redeemed and 2 already disabled, 7 is stored and 5 is
        // returned; a second call returns 0.
        const disabledCount = quantity - redeemedCount
        state.batches = state.batches.map(batch =>
          batch.id === batchId ? { ...batch, disabledCount } : batch,
        )
        return { disabledCount: disabledCount - alreadyDisabledCount, redeemedCount, alreadyDisabledCount }
      }),

    rechargeOrders: query =>
      adminRead(
        () => {
          // An empty search matches every order, as any text starts with ''.
          const wanted = query?.query?.trim().toLowerCase() ?? ''
          // `listedOrder` is given the present time and runs before the filter, so the status
          // filter sees the status it returns, not the stored one. Order numbers match from their
          // start, emails anywhere.
          const orders = state.adminRechargeOrders
            .map(order => listedOrder(order, clock.now()))
            .filter(
              ({ status, orderNo, user }) =>
                isChosen(query?.status, status) &&
                (orderNo.toLowerCase().startsWith(wanted) || user.email.toLowerCase().includes(wanted)),
            )
          return pageByOffset(newestFirst(orders), query, PAGE_SIZE)
        },
        { emptyValue: EMPTY_PAGE },
      ),

    creditRechargeOrder: orderNo =>
      write(() => {
        const order = state.adminRechargeOrders.find(known => known.orderNo === orderNo)
        if (!order) throw refusal(404, 'RECHARGE_ORDER_NOT_FOUND', '充值订单不存在')
        const { status, creditAmountMicrounits } = order
        // Crediting a paid order again is no error: the first `paidAt` comes back and nothing is
        // written.
        if (status === 'paid') {
          return { orderNo, status, alreadyCredited: true, paidAt: order.paidAt, creditAmountMicrounits }
        }
        if (status !== 'pending') {
          throw refusal(409, 'RECHARGE_ORDER_NOT_PAYABLE', `订单状态为 ${status}，不可入账`)
        }
        // One object feeds both the stored order and the answer, so their payment times are the
        // same.
        const paid = { status: 'paid', paidAt: nowText() } as const
        state.adminRechargeOrders = state.adminRechargeOrders.map(known =>
          known === order ? { ...order, ...paid } : known,
        )
        return { orderNo, ...paid, alreadyCredited: false, creditAmountMicrounits }
      }),
  } satisfies Partial<QichuanApi['admin']>
}
