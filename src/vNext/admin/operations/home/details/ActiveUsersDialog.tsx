import type { ActiveUser } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { translate } from '../../../../core/i18n/translate'
import { formatCount, formatDateTime, formatPercent } from '../../../../shell/kit/format'
import type { Column } from '../../../../shell/kit/ui'
import { roundMoney } from '../keyFigures'
import { ACTIVITY_COLUMNS } from './activityColumns'
import { DetailDialog, type DetailDialogProps } from './DetailDialog'

const COLUMNS: readonly Column<ActiveUser>[] = [
  { id: 'memberNo', label: '编号', place: 'sub', cell: ({ memberNo }) => memberNo },
  {
    id: 'user',
    label: 'aop.thUser',
    place: 'title',
    cell: ({ displayName, email, userStatus }) => (
      <span title={email}>
        {displayName || email}
        {userStatus === 'suspended' && ` · ${translate('已停用')}`}
      </span>
    ),
  },
  ...ACTIVITY_COLUMNS,
  { id: 'lastActive', label: '最后活跃', cell: ({ lastActiveAt }) => formatDateTime(lastActiveAt) },
]

export function ActiveUsersDialog(dialog: DetailDialogProps) {
  const { t } = useI18n()
  return (
    <DetailDialog
      {...dialog}
      title={t('近 24 小时活跃用户')}
      load={admin => admin.activeUsers()}
      errorTitle={t('活跃明细加载失败')}
      skeletonRows={4}
      summary={({ users, requests, spentMicrounits, errorRate }) =>
        t('{users} 人活跃 · {requests} 次请求 · 消费 {spent} · 错误率 {rate}', {
          users: formatCount(users),
          requests: formatCount(requests),
          spent: roundMoney(spentMicrounits),
          rate: formatPercent(errorRate),
        })
      }
      columns={COLUMNS}
      idOf={({ userId }) => userId}
      empty={{
        title: t('近 24 小时没有用户发起过请求'),
        hint: t('有用户使用后这里会按人列出请求、消费与错误率'),
      }}
      note={t(
        '错误率 = 失败 ÷（成功 + 失败），用户主动取消的请求不计入。逐条请求与模型维度见「使用明细」页。',
      )}
      more={{ label: t('打开使用明细'), path: '/admin/usage' }}
    />
  )
}
