import { useSession } from '../../core/contexts'
import { setFeedbackPrefill } from '../../core/flags/handoffs'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { navigateTo } from '../../shell/kit/routing/route'
import { Button, StateBlock } from '../../shell/kit/ui'

interface NoModelStateProps {
  /** Text keys: what cannot be done, and the feedback that the button starts. */
  readonly title: string
  readonly feedback: string
}

/** Stands in a studio for which the account has no model. */
export function NoModelState({ title, feedback }: NoModelStateProps) {
  const { t } = useI18n()
  const userId = useSession().user?.id
  const ask = () => {
    if (userId) setFeedbackPrefill(userId, t(feedback))
    navigateTo('/feedback', { from: 'chat' })
  }
  return (
    <StateBlock
      title={t(title)}
      hint={t('你的账号暂时没有可用的模型，可以过一会儿再来看看，或者告诉我们你想用。')}
      action={
        <Button variant="ghost" onClick={ask}>
          {t('告诉我们你想用')}
        </Button>
      }
    />
  )
}
