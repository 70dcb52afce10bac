import type { ActiveModel } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { translate } from '../../../../core/i18n/translate'
import { formatCount, formatDateTime, formatPercent } from '../../../../shell/kit/format'
import type { Column } from '../../../../shell/kit/ui'
import { roundMoney } from '../keyFigures'
import { ACTIVITY_COLUMNS } from './activityColumns'
import { DetailDialog, type DetailDialogProps } from './DetailDialog'

const COLUMNS: readonly Column<ActiveModel>[] = [
  {
    id: 'model',
    label: '模型',
    place: 'title',
    cell: model => (
      <>
        <span title={model.modelId}>{model.displayName}</span>
        <small>{topUsers(model)}</small>
      </>
    ),
  },
  ...ACTIVITY_COLUMNS,
  { id: 'lastUsed', label: '最后使用', cell: ({ lastUsedAt }) => formatDateTime(lastUsedAt) },
]

function topUsers({ users, userCount }: ActiveModel): string {
  const names = users.map(
    ({ displayName, userId, requests }) => `${displayName || userId} ×${formatCount(requests)}`,
  )
  if (userCount > users.length) names.push(translate('等 {n} 人', { n: formatCount(userCount) }))
  return names.join(' · ')
}

export function ActiveModelsDialog(dialog: DetailDialogProps) {
  const { t } = useI18n()
  return (
    <DetailDialog
      {...dialog}
      title={t('近 24 小时模型请求')}
      load={admin => admin.activeModels()}
      errorTitle={t('模型明细加载失败')}
      skeletonRows={4}
      summary={({ models, requests, spentMicrounits, errorRate }) =>
        t('{models} 个模型 · {requests} 次请求 · 消费 {spent} · 错误率 {rate}', {
          models: formatCount(models),
          requests: formatCount(requests),
          spent: roundMoney(spentMicrounits),
          rate: formatPercent(errorRate),
        })
      }
      columns={COLUMNS}
      idOf={({ modelId }) => modelId}
      empty={{
        title: t('近 24 小时没有模型被请求过'),
        hint: t('有请求后这里会按模型列出次数、消费、错误率和使用者'),
      }}
      note={t(
        '错误率 = 失败 ÷（成功 + 失败），用户主动取消的请求不计入。逐条请求与模型维度见「使用明细」页。',
      )}
      more={{ label: t('打开使用明细'), path: '/admin/usage' }}
    />
  )
}
