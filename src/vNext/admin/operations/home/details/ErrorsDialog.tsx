import type { ModelFailures } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { translate } from '../../../../core/i18n/translate'
import { formatCount, formatDateTime, formatPercent } from '../../../../shell/kit/format'
import type { Column } from '../../../../shell/kit/ui'
import { errorRateCell } from './activityColumns'
import { DetailDialog, type DetailDialogProps, hurting } from './DetailDialog'

const COLUMNS: readonly Column<ModelFailures>[] = [
  {
    id: 'model',
    label: '模型',
    place: 'title',
    cell: model => (
      <>
        <span title={model.modelId}>{model.displayName}</span>
        <small>{causes(model)}</small>
      </>
    ),
  },
  {
    id: 'failed',
    label: '失败',
    numeric: true,
    cell: ({ failed }) => hurting(formatCount(failed)),
  },
  { id: 'errorRate', label: '错误率', numeric: true, cell: errorRateCell },
  { id: 'lastFailed', label: '最后出错', cell: ({ lastFailedAt }) => formatDateTime(lastFailedAt) },
]

const causes = ({ upstreamModel, errorCodes }: ModelFailures): string =>
  [
    ...(upstreamModel
      ? [translate('{label}：{value}', { label: translate('上游'), value: upstreamModel })]
      : []),
    ...errorCodes.map(({ code, count }) => `${code} ×${formatCount(count)}`),
  ].join(' · ')

export function ErrorsDialog(dialog: DetailDialogProps) {
  const { t } = useI18n()
  return (
    <DetailDialog
      {...dialog}
      title={t('近 24 小时错误')}
      load={admin => admin.errors()}
      errorTitle={t('错误明细加载失败')}
      skeletonRows={3}
      summary={({ failed, settled, errorRate, models }) =>
        t('失败 {failed} 次 ÷ 结算 {settled} 次 = 错误率 {rate}，涉及 {models} 个模型', {
          failed: formatCount(failed),
          settled: formatCount(settled),
          rate: formatPercent(errorRate),
          models: formatCount(models),
        })
      }
      columns={COLUMNS}
      idOf={({ modelId, upstreamModel }) => `${modelId} ${upstreamModel}`}
      empty={{
        title: t('近 24 小时没有失败请求'),
        hint: t('出现失败后这里会按模型列出错误码分布'),
      }}
      note={t(
        '错误率 = 失败 ÷（成功 + 失败），用户主动取消的请求不计入。逐条失败请求（含用户与耗时）见「异常请求」页。',
      )}
      more={{ label: t('打开异常请求'), path: '/admin/anomalies' }}
    />
  )
}
