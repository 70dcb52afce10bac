import { Download } from 'lucide-react'
import type { AdminFeedbackItem } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAsyncResource } from '../../../shell/kit/data/useAsyncResource'
import { saveOrShareFile } from '../../../shell/kit/device/saveOrShareFile'
import { reportSave } from '../../../shell/kit/device/saveOutcome'
import { Button, Loaded, Sheet, Skeleton, useToast } from '../../../shell/kit/ui'
import './attachments.css'
import { readDiagnostics } from './readDiagnostics'

interface FeedbackDiagSheetProps {
  readonly item: AdminFeedbackItem
  readonly open: boolean
  readonly onClose: () => void
}

export function FeedbackDiagSheet({ item: { id }, open, onClose }: FeedbackDiagSheetProps) {
  const { t } = useI18n()
  const api = useApi()
  const report = useAsyncResource(() => api.admin.feedbackDiag(id), [api, id])
  return (
    <Sheet
      open={open}
      onClose={onClose}
      title={t('诊断附件')}
      footnote={t('用户提交反馈时自动附带；只含错误日志与设备信息，不含聊天内容')}
    >
      <Loaded state={report} skeleton={<Skeleton height={180} radius={12} />}>
        {({ diag }) => <Diagnostics received={diag} fileName={`qichuan-diag-${id.slice(0, 8)}.json`} />}
      </Loaded>
    </Sheet>
  )
}

interface DiagnosticsProps {
  readonly received: string
  readonly fileName: string
}

function Diagnostics({ received, fileName }: DiagnosticsProps) {
  const { t } = useI18n()
  const toast = useToast()
  const { text, facts } = readDiagnostics(received)
  const save = () => {
    const file = new Blob([received], { type: 'application/json' })
    void reportSave(toast, saveOrShareFile(file, fileName))
  }
  return (
    <div className="qc-diagnostics">
      {facts.length > 0 && <p>{facts.join(' · ')}</p>}
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, with the keyboard too */}
      <pre tabIndex={0}>{text}</pre>
      <Button small onClick={save}>
        <Download size={15} className="qc-icon" />
        {t('下载 JSON')}
      </Button>
    </div>
  )
}
