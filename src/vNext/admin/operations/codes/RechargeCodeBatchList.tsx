import { type MouseEvent, useMemo, useState } from 'react'
import type { RechargeCodeBatch } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import { usePages } from '../../../shell/kit/data/usePagedList'
import {
  Card,
  ConfirmDialog,
  PagedTable,
  type RowAction,
  Skeleton,
  StateBlock,
  useNarrow,
  useToast,
} from '../../../shell/kit/ui'
import { showNoAccess } from '../../frame/AdminPage'
import { BATCH_COLUMNS, remainingOf, UnfoldedBatchContext, usedUpState } from './batchColumns'
import './batchList.css'
import { RechargeCodeDetail } from './RechargeCodeDetail'
import { useBatchCodes } from './useBatchCodes'

interface RechargeCodeBatchListProps {
  /** Another number after each change from outside: the list starts anew. */
  readonly refresh: number
  /** The name under which the page remembers how the list was left. */
  readonly keep: string
}

export function RechargeCodeBatchList({ refresh, keep }: RechargeCodeBatchListProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const isNarrow = useNarrow()
  const [toVoid, setToVoid] = useState<RechargeCodeBatch | null>(null)
  const list = usePages(
    cursor => api.admin.rechargeCodeBatches({ cursor }),
    [api, refresh],
    batch => batch.id,
    { resetOn: 'load', keep: `${keep} pages` },
  )
  const { openId, toggle, load, codes } = useBatchCodes(refresh, `${keep} open`)
  const unfolded = useMemo(() => ({ openId, toggle }), [openId, toggle])

  const voidBatch = useAction({
    send: ({ id }: RechargeCodeBatch) => api.admin.disableRechargeCodeBatch(id),
    onDone: ({ disabledCount }) => {
      setToVoid(null)
      toast(t('已作废 {n} 张未兑换的充值码', { n: disabledCount }))
      list.first.reload()
      if (openId) void load(openId)
    },
    isRepeatable: true,
    onFail: () => {
      setToVoid(null)
      return false
    },
  })

  const actionsOf = (batch: RechargeCodeBatch): RowAction[] => {
    const actions: RowAction[] = []
    // In the table the row itself unfolds.
    if (isNarrow) {
      actions.push({
        label: t(batch.id === openId ? '收起明细' : '逐码明细'),
        onSelect: () => toggle(batch.id),
      })
    }
    if (remainingOf(batch) > 0) {
      actions.push({ label: t('作废'), danger: true, onSelect: () => setToVoid(batch) })
    } else {
      const { label, tone } = usedUpState(batch)
      actions.push({ label: t(label), isNote: true, props: { className: `qc-chip qc-chip-${tone}` } })
    }
    return actions
  }

  return (
    <>
      <UnfoldedBatchContext value={unfolded}>
        <PagedTable
          label={t('充值码批次')}
          list={list}
          idOf={batch => batch.id}
          columns={BATCH_COLUMNS}
          className="is-breaking"
          sticky
          actions={actionsOf}
          below={batch =>
            batch.id === openId && <RechargeCodeDetail state={codes} onRetry={() => load(batch.id)} />
          }
          refused={showNoAccess}
          skeleton={<Skeleton height={320} radius={16} />}
          frame={rows => (
            <Card flush className="qc-admin-list">
              {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the chevron does the same */}
              <div className="qc-batches" onClick={pressChevron}>
                {rows}
              </div>
              <p className="qc-admin-note">
                {t(
                  '服务端只保存充值码哈希；批次生成后明文码不可再次导出，如有遗失或流出可直接作废该批次（只拦未兑换的码，已兑换金额不受影响），再重新生成。',
                )}
              </p>
            </Card>
          )}
          empty={<StateBlock title={t('还没有充值码批次')} hint={t('点击右上角「生成充值码」创建第一批')} />}
        />
      </UnfoldedBatchContext>
      <ConfirmDialog
        open={toVoid !== null}
        title={t('作废这批充值码？')}
        message={
          toVoid
            ? t('将作废该批未兑换的 {n} 张，已兑换的 {m} 张不受影响，此操作不可恢复。', {
                n: remainingOf(toVoid),
                m: toVoid.redeemedCount,
              })
            : ''
        }
        confirmText="作废"
        danger
        pending={voidBatch.busy}
        onConfirm={() => toVoid && voidBatch.run(toVoid)}
        onCancel={() => setToVoid(null)}
      />
    </>
  )
}

/** A press anywhere in a row is one on its chevron, unless it meets a button or ends the marking of a text. */
function pressChevron({ target }: MouseEvent) {
  if (!(target instanceof Element) || target.closest('button') || getSelection()?.toString()) return
  target.closest('tr')?.querySelector<HTMLButtonElement>('.qc-batch-fold')?.click()
}
