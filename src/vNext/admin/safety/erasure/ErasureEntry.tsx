import type { ErasureRequest, ErasureStatus } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatDateTime } from '../../../shell/kit/format'
import { Button, Card, Chip, type ChipTone } from '../../../shell/kit/ui'
import { ErasureDetail } from './ErasureDetail'
import { ERASURE_STATUS_TEXT } from './erasureRules'
import { Fact } from './Fact'
import type { ErasureDesk } from './useErasureDesk'

/** What needs a hand stands out. */
const STATUS_TONES: Partial<Record<ErasureStatus, ChipTone>> = { pending: 'warn', failed: 'danger' }

interface ErasureEntryProps {
  readonly request: ErasureRequest
  /** Who is looking. */
  readonly userId: string
  readonly desk: ErasureDesk
}

/** A request in the queue; opened, with all that can be done about it. */
export function ErasureEntry({ request, userId, desk }: ErasureEntryProps) {
  const { t } = useI18n()
  const { id, status, dueAt } = request
  const isOpen = desk.openId === id
  return (
    <Card flush className="qc-erasures-entry" aria-label={`${t('注销申请')} ${id}`}>
      <header>
        <Chip tone={STATUS_TONES[status] ?? 'neutral'}>{t(ERASURE_STATUS_TEXT[status])}</Chip>
        <dl>
          <Fact name={t('申请编号')}>{id}</Fact>
          <Fact name={t('用户编号')}>{request.userId}</Fact>
          <Fact name={t('提交时间')}>{formatDateTime(request.createdAt)}</Fact>
          <Fact name={t('处理目标')}>{dueAt ? formatDateTime(dueAt) : t('尚未安排')}</Fact>
        </dl>
        <Button
          small
          variant="ghost"
          aria-expanded={isOpen}
          disabled={desk.isBusy || desk.isOutdated}
          onClick={() => desk.toggle(id)}
        >
          {t(isOpen ? '收起' : '查看与处理')}
        </Button>
      </header>
      {isOpen && <ErasureDetail request={request} userId={userId} desk={desk} />}
    </Card>
  )
}
