import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Banner, Spinner } from '../../../shell/kit/ui'
import { useChat } from '../../state/chatState'
import { WalletLink } from '../WalletLink'
import { answerKey } from './docDesk'
import { useDocDesk, useDocDeskState } from './docDeskContext'

export function DocumentBanners() {
  const { t } = useI18n()
  const { desk } = useDocDesk()
  const balanceText = useDocDeskState(state => state.balanceText)
  const job = useDocDeskState(state => state.job)
  const isAnswerShown = useChat(
    ({ items }) => job !== null && items.some(item => answerKey(item) === job.msgId),
  )
  return (
    <>
      {balanceText && (
        <Banner
          tone="danger"
          action={
            <>
              <WalletLink />
              <button type="button" className="is-action" onClick={desk.dismissBalance}>
                {t('知道了')}
              </button>
            </>
          }
        >
          {balanceText}
        </Banner>
      )}
      {job && !isAnswerShown && (
        <p className="qc-chat-status" role="status">
          <Spinner size={14} />
          {job.total > 0
            ? t('文档修改任务进行中（{done}/{total} 段），完成后自动保存', {
                done: Math.min(job.done + 1, job.total),
                total: job.total,
              })
            : t('文档修改任务进行中，完成后自动保存')}
        </p>
      )}
    </>
  )
}
