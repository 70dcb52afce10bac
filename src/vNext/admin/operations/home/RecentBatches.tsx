import type { RechargeCodeBatch } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { translate } from '../../../core/i18n/translate'
import { formatCount, formatDate, formatMoney } from '../../../shell/kit/format'
import { routeHref } from '../../../shell/kit/routing/route'
import { buttonClass, Card, type Column, DataTable, StateBlock, useNarrow } from '../../../shell/kit/ui'

const idOf = ({ id }: RechargeCodeBatch) => id
const shortId = ({ id }: RechargeCodeBatch) => id.slice(0, 8)

const COLUMNS: readonly Column<RechargeCodeBatch>[] = [
  { id: 'batch', label: '批次', place: 'none', cell: shortId },
  { id: 'note', label: '备注', wrap: true, place: 'line', cell: ({ note }) => note },
  {
    id: 'amount',
    label: '单张面额',
    numeric: true,
    place: 'title',
    cell: ({ amountMicrounits }) => formatMoney(amountMicrounits),
    inCard: ({ amountMicrounits, quantity }) => `${formatMoney(amountMicrounits)} × ${formatCount(quantity)}`,
  },
  {
    id: 'quantity',
    label: '数量',
    numeric: true,
    place: 'none',
    cell: ({ quantity }) => formatCount(quantity),
  },
  {
    id: 'redeemed',
    label: '已兑换',
    numeric: true,
    cell: ({ redeemedCount, quantity }) => `${formatCount(redeemedCount)} / ${formatCount(quantity)}`,
  },
  {
    id: 'expires',
    label: '有效期至',
    cell: ({ expiresAt }) => (expiresAt ? formatDate(expiresAt) : translate('长期有效')),
  },
  {
    id: 'created',
    label: '创建时间',
    place: 'sub',
    cell: ({ createdAt }) => formatDate(createdAt),
    inCard: batch => `${shortId(batch)} · ${formatDate(batch.createdAt)}`,
  },
]

export function RecentBatches({ batches }: { readonly batches: readonly RechargeCodeBatch[] }) {
  const { t } = useI18n()
  const isNarrow = useNarrow()
  const link = buttonClass({ variant: 'ghost', small: true })
  return (
    <Card
      flush
      className="qc-home-batches"
      title={t('最近充值码批次')}
      extra={
        <>
          <a className={link} href={routeHref('/admin/codes')}>
            {t('生成充值码')}
          </a>
          <a className={link} href={routeHref('/admin/users')}>
            {t('人工调账')}
          </a>
        </>
      }
    >
      {batches.length === 0 ? (
        <StateBlock title={t('还没有充值码批次')} hint={t('点击右上角「生成充值码」创建第一批')} />
      ) : (
        <DataTable
          label={t(isNarrow ? '充值码批次（卡片）' : '充值码批次')}
          rows={batches}
          idOf={idOf}
          columns={COLUMNS}
        />
      )}
    </Card>
  )
}
