import type { ErasureRequest, ErasureStatus } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../shell/kit/format'
import { Card, FieldError } from '../../shell/kit/ui'

/** Text keys. */
export const ERASURE_STATUS_LABELS = {
  pending: '等待领取',
  assigned: '已安排处理',
  erasing: '正在注销',
  failed: '清理未完成',
  completed: '注销完成',
  cancelled: '申请已取消',
} as const satisfies Record<ErasureStatus, string>

export function ErasureProgressCard({ request }: { readonly request: ErasureRequest }) {
  const { t } = useI18n()
  const { id, status, createdAt, dueAt, completedAt, lastError } = request
  return (
    <Card aria-label={t('注销进度')} className="qc-erasure-progress">
      <b>{t(ERASURE_STATUS_LABELS[status])}</b>
      <dl>
        <dt>{t('申请编号')}</dt>
        <dd>{id}</dd>
        <dt>{t('申请时间')}</dt>
        <dd>{formatDateTime(createdAt)}</dd>
        <dt>{t('处理目标日期')}</dt>
        <dd>{dueAt ? formatDateTime(dueAt) : t('尚未安排')}</dd>
        {completedAt && (
          <>
            <dt>{t('完成时间')}</dt>
            <dd>{formatDateTime(completedAt)}</dd>
          </>
        )}
      </dl>
      {lastError && <FieldError>{lastError}</FieldError>}
      {status === 'completed' && (
        <p className="qc-hint">{t('账号已注销，所有设备已退出。依法保留的数据范围见下方政策。')}</p>
      )}
    </Card>
  )
}
