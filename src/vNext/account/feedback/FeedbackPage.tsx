import { useState } from 'react'
import { useSession } from '../../core/contexts'
import { cutText } from '../../core/cutText'
import { takeFeedbackPrefill } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useTakeOnce } from '../../shell/kit/data/useTakeOnce'
import { useHashRoute } from '../../shell/kit/routing/useHashRoute'
import { PageHeader, Screen } from '../../shell/kit/ui'
import { FeedbackForm } from './FeedbackForm'
import { FEEDBACK_MAX_CHARS } from './feedbackSubmission'
import { MyFeedbackList } from './MyFeedbackList'
import './feedback.css'

/** A line to the developers, and what they answered. */
export function FeedbackPage() {
  const { t } = useI18n()
  const userId = useSession().user?.id
  const back = useHashRoute().query.get('from') === 'chat' ? '/chat' : '/me'
  const prefill = useTakeOnce(() => cutText(takeFeedbackPrefill(userId) ?? '', FEEDBACK_MAX_CHARS))
  const [timesSent, setTimesSent] = useState(0)
  return (
    <Screen header={<PageHeader title={t('反馈与建议')} back={back} />} width="narrow">
      {prefill !== undefined && (
        <FeedbackForm prefill={prefill} onSent={() => setTimesSent(count => count + 1)} />
      )}
      <MyFeedbackList refreshSignal={timesSent} />
    </Screen>
  )
}
