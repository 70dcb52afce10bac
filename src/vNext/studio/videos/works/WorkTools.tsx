import { CloudUpload, Download } from 'lucide-react'
import type { VideoItem } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BusyButton } from '../../../shell/kit/ui'
import { CopyPromptButton } from '../../shared/CopyPromptButton'
import type { RelayTtl } from '../../works/retention'
import { TwoStepDeleteButton } from '../../works/TwoStepDeleteButton'
import type { VideoWorks } from './useVideoWorks'

interface WorkToolsProps {
  readonly work: VideoItem
  readonly ttl: RelayTtl
  readonly works: VideoWorks
}

/** One sync, one save and one removal run at a time on the page. */
export function WorkTools({ work, ttl, works: { sync, save, remove, armedId, arm } }: WorkToolsProps) {
  const { t } = useI18n()
  return (
    <div className="qc-vid-tools">
      {ttl.kind === 'staged' && (
        <BusyButton
          small
          variant="ghost"
          busy={sync.busyTarget === work.id}
          disabled={sync.busy}
          onClick={() => sync.run(work)}
        >
          <CloudUpload size={15} className="qc-icon" />
          {t('同步')}
        </BusyButton>
      )}
      <BusyButton
        small
        variant="ghost"
        busy={save.busyTarget === work.id}
        disabled={save.busy}
        onClick={() => save.run(work)}
      >
        <Download size={15} className="qc-icon" />
        {t('保存')}
      </BusyButton>
      <CopyPromptButton prompt={work.prompt} />
      <TwoStepDeleteButton
        armed={armedId === work.id}
        deleting={remove.busyTarget === work.id}
        busy={remove.busy}
        label="从云端移除"
        confirmLabel="确认移除"
        onArm={() => arm(work.id)}
        onConfirm={() => remove.run(work)}
      />
    </div>
  )
}
