import { useEffect } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Banner, Spinner } from '../../../shell/kit/ui'
import { useChatPage, useChatPageState } from '../../state/chatPage'
import { useChat } from '../../state/chatState'
import { WalletLink } from '../WalletLink'
import { answerKey } from './docDesk'
import { JobDialog } from './JobDialog'
import { useDocDesk, useDocDeskState } from './useDocDesk'

/** The job that is followed survives a switch of conversation, and a reload. */
export function DocumentDesk() {
  const page = useChatPage()
  const draft = useChatPageState(state => state.docDraft)
  const desk = useDocDesk()
  useEffect(() => desk.open(), [desk])
  return (
    <>
      <BalanceBanner />
      <JobNote />
      <JobDialog desk={desk} draft={draft} onClose={() => page.set({ docDraft: null })} />
    </>
  )
}

function BalanceBanner() {
  const { t } = useI18n()
  const { dismissBalance } = useDocDesk()
  const text = useDocDeskState(state => state.balanceText)
  return (
    text && (
      <Banner
        tone="danger"
        action={
          <>
            <WalletLink />
            <button type="button" className="is-action" onClick={dismissBalance}>
              {t('知道了')}
            </button>
          </>
        }
      >
        {text}
      </Banner>
    )
  )
}

/** For as long as the answer is out of sight, which says so itself. */
function JobNote() {
  const { t } = useI18n()
  const job = useDocDeskState(state => state.job)
  const isAnswerShown = useChat(
    ({ items }) => job !== null && items.some(item => answerKey(item) === job.msgId),
  )
  if (!job || isAnswerShown) return null
  return (
    <p className="qc-chat-status" role="status">
      <Spinner size={14} />
      {job.total > 0
        ? t('文档修改任务进行中（{done}/{total} 段），完成后自动保存', {
            done: Math.min(job.done + 1, job.total),
            total: job.total,
          })
        : t('文档修改任务进行中，完成后自动保存')}
    </p>
  )
}
