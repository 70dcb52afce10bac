import { Activity, Image, Reply } from 'lucide-react'
import { useId } from 'react'
import type { AdminFeedbackItem } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useKept } from '../../../shell/kit/data/useKept'
import { Button, classes } from '../../../shell/kit/ui'
import './feedbackEntry.css'
import { isFoldable } from './feedbackWords'

/** What can be opened for a feedback, by its id. */
export interface FeedbackDoors {
  readonly openDiagnostics: (id: string) => void
  readonly openScreenshot: (id: string) => void
  readonly openReply: (id: string) => void
}

interface FeedbackEntryProps extends FeedbackDoors {
  readonly item: AdminFeedbackItem
}

/** What a user wrote, and what can be done with it. */
export function FeedbackEntry({
  item: { id, content, userAgent, hasDiag, hasScreenshot, replyCount },
  openDiagnostics,
  openScreenshot,
  openReply,
}: FeedbackEntryProps) {
  const { t } = useI18n()
  const textId = useId()
  const canFold = isFoldable(content)
  const [isUnfolded, setIsUnfolded] = useKept(`text ${id}`, false)
  return (
    <div className="qc-inbox-entry">
      <p id={textId} className={classes('qc-inbox-text', canFold && !isUnfolded && 'is-folded')}>
        {content}
      </p>
      {canFold && isUnfolded && userAgent && <p className="qc-inbox-agent">{userAgent}</p>}
      <div className="qc-inbox-acts">
        {canFold && (
          <Button
            variant="text"
            small
            aria-expanded={isUnfolded}
            aria-controls={textId}
            onClick={() => setIsUnfolded(!isUnfolded)}
          >
            {t(isUnfolded ? '收起' : '展开全文')}
          </Button>
        )}
        {hasDiag && (
          <Button variant="ghost" small onClick={() => openDiagnostics(id)}>
            <Activity size={13} className="qc-icon" />
            {t('查看诊断')}
          </Button>
        )}
        {hasScreenshot && (
          <Button variant="ghost" small onClick={() => openScreenshot(id)}>
            <Image size={13} className="qc-icon" />
            {t('查看截图')}
          </Button>
        )}
        <Button variant="ghost" small onClick={() => openReply(id)}>
          <Reply size={13} className="qc-icon" />
          {replyCount > 0 ? t('回复（已回 {n} 条）', { n: replyCount }) : t('回复')}
        </Button>
      </div>
    </div>
  )
}
