/*
 * Offers the document actions of an answer, or the progress of a running task in their place. It
 * keeps no state: labels, locks and progress all come from the caller.
 */
import { FileDown, FilePen } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Button, Spinner } from '../../shell/kit/ui'

export interface DocTaskProgress {
  readonly phase: 'starting' | 'running' | 'saving'
  readonly done: number
  readonly total: number
}

/** What an answer offers when its question came with a document. */
export interface DocActions {
  readonly primaryLabel: string
  readonly onPrimary: () => void
  readonly canInplace: boolean
  readonly onInplace: () => void
  /**
   * Locks the primary button alone; the in-place button follows taskBusy.
   */
  readonly busy: boolean
  readonly taskBusy: boolean
  /**
   * Null brings the buttons back.
   */
  readonly running: DocTaskProgress | null
}

export function DocumentButtons(props: DocActions) {
  const { t } = useI18n()
  const { primaryLabel, onPrimary, canInplace, onInplace, busy, taskBusy, running } = props
  if (running) return <TaskProgress {...running} />
  return (
    <div className="qc-msg-docs">
      <Button small disabled={busy} onClick={onPrimary}>
        <FileDown size={15} className="qc-icon" />
        {primaryLabel}
      </Button>
      {canInplace && (
        <Button small disabled={taskBusy} onClick={onInplace}>
          <FilePen size={15} className="qc-icon" />
          {t('保留原样式修改')}
        </Button>
      )}
    </div>
  )
}

function TaskProgress({ phase, done, total }: DocTaskProgress) {
  const { t } = useI18n()
  // The count names the paragraph in work, not those finished: 0 of 5 reads 1/5, and 5 of 5 stays
  // 5/5 through the minimum. While the total is 0 the task reads as starting, even in the running
  // phase.
  const text =
    phase === 'saving'
      ? t('正在生成文件…')
      : total > 0
        ? t('正在修改 {done}/{total} 段…', { done: Math.min(done + 1, total), total })
        : t('任务启动中…')
  return (
    <p className="qc-msg-docs qc-hint" role="status">
      <Spinner size={14} />
      {text}
    </p>
  )
}
