import { useState } from 'react'
import type { AdminRechargeOrder } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { translate } from '../../../core/i18n/translate'
import { useAction } from '../../../shell/kit/data/useAction'
import { useKept } from '../../../shell/kit/data/useKept'
import { usePages } from '../../../shell/kit/data/usePagedList'
import { formatMoney } from '../../../shell/kit/format'
import { useLeaveGuard } from '../../../shell/kit/routing/leaveGuard'
import { ConfirmDialog, noop, Select, StateBlock, useToast } from '../../../shell/kit/ui'
import { AdminTable } from '../../frame/AdminTable'
import { SearchWithButton } from '../../shared/SearchWithButton'
import {
  ADMIN_ORDER_STATUS_FILTERS,
  customerName,
  type OrderStatusFilter,
  RECHARGE_ORDER_COLUMNS,
} from './orderColumns'
import './orderList.css'

interface OrderFilter {
  readonly query: string
  readonly status: OrderStatusFilter
}

const NO_FILTER: OrderFilter = { query: '', status: '' }

interface RechargeOrderListProps {
  /** The name under which the page remembers how the list was left. */
  readonly keep: string
}

export function RechargeOrderList({ keep }: RechargeOrderListProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [filter, setFilter] = useKept(`${keep} filter`, NO_FILTER)
  const [search, setSearch] = useState(filter.query)
  const [toCredit, setToCredit] = useState<AdminRechargeOrder | null>(null)
  const list = usePages(
    cursor =>
      api.admin.rechargeOrders({
        cursor,
        query: filter.query || undefined,
        status: filter.status || undefined,
      }),
    // Another record with the same words in it is a wish to look again.
    [api, filter],
    order => order.orderNo,
    { resetOn: 'load', keep: `${keep} pages` },
  )

  const credit = useAction({
    send: ({ orderNo }: AdminRechargeOrder) => api.admin.creditRechargeOrder(orderNo),
    onDone: ({ alreadyCredited, creditAmountMicrounits }) => {
      setToCredit(null)
      toast(
        alreadyCredited
          ? t('该订单此前已入账（幂等保护），本次未重复加钱')
          : t('补单成功，已入账 {amount}', { amount: formatMoney(creditAmountMicrounits) }),
      )
      list.first.reload()
    },
    onFail: () => {
      setToCredit(null)
      // It may have been credited all the same, or by somebody else.
      list.first.reload()
      return false
    },
    isRepeatable: true,
  })
  // Nobody leaves without having read whether money was credited.
  useLeaveGuard(credit.busy, noop)
  const find = (text: string) => setFilter(({ status }) => ({ query: text.trim(), status }))

  return (
    <>
      <div className="qc-toolbar">
        <SearchWithButton
          label={t('搜索充值订单')}
          placeholder={t('按订单号或邮箱搜索')}
          text={search}
          onChange={setSearch}
          onSearch={find}
        />
        <i className="qc-spacer" />
        <Select
          caption={t('状态')}
          aria-label={t('按状态筛选')}
          value={filter.status}
          options={ADMIN_ORDER_STATUS_FILTERS.map(({ value, label }) => ({ value, label: t(label) }))}
          onChange={status => setFilter(({ query }) => ({ query, status }))}
        />
      </div>
      <AdminTable
        label={t('充值订单')}
        list={list}
        idOf={order => order.orderNo}
        columns={RECHARGE_ORDER_COLUMNS}
        className="is-breaking qc-orders"
        sticky
        actions={order =>
          order.status === 'pending' || order.status === 'expired'
            ? [{ label: t('补单入账'), onSelect: () => setToCredit(order) }]
            : [{ label: '—', isNote: true }]
        }
        note={t(
          '补单只用于支付回调丢失但用户确已付款的场景；入账与回调路径完全同语义（含首充返利），按订单号幂等，重复补单不会重复加钱。',
        )}
        empty={<StateBlock title={t('没有匹配的充值订单')} hint={t('换一个筛选条件或搜索词试试')} />}
      />
      <ConfirmDialog
        open={toCredit !== null}
        title={t('人工补单入账？')}
        message={toCredit ? creditQuestion(toCredit) : ''}
        confirmText="确认已收款，补单"
        danger
        pending={credit.busy}
        onConfirm={() => toCredit && credit.run(toCredit)}
        onCancel={() => setToCredit(null)}
      />
    </>
  )
}

function creditQuestion(order: AdminRechargeOrder): string {
  const question = translate(
    '订单 {orderNo}（{user}，实付 {paid}）将补记为已支付并入账 {credit}。请先在支付通道后台确认已实际收款，再执行补单；入账按订单号幂等，不会重复加钱。',
    {
      orderNo: order.orderNo,
      user: customerName(order),
      paid: formatMoney(order.paidAmountMicrounits),
      credit: formatMoney(order.creditAmountMicrounits),
    },
  )
  if (order.status !== 'expired') return question
  return (
    question +
    translate(
      '该单已超 24 小时支付窗口——丢回调的订单通常就是这时才被发现的，确认通道确已收款后照常补单即可。',
    )
  )
}
