import { useState } from 'react'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useAction } from '../../shell/kit/data/useAction'
import { useLeaveGuard } from '../../shell/kit/routing/leaveGuard'
import {
  Banner,
  BusyButton,
  Button,
  Card,
  Field,
  Form,
  LeaveGuard,
  SwitchRow,
  TextArea,
  useToast,
} from '../../shell/kit/ui'
import { FEEDBACK_MAX_CHARS, type FeedbackDraft } from './feedbackSubmission'
import { ScreenshotField } from './ScreenshotField'
import { useFeedbackDraft } from './useFeedbackDraft'

interface FeedbackFormProps {
  /** What another page has written for the user. */
  readonly prefill: string
  readonly onSent: () => void
}

export function FeedbackForm({ prefill, onSent }: FeedbackFormProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const { text, setText, deliver } = useFeedbackDraft(prefill)
  const [withDiagnostics, setWithDiagnostics] = useState(true)
  const [screenshot, setScreenshot] = useState<string | null>(null)
  const [isReading, setIsReading] = useState(false)
  const [isEmpty, setIsEmpty] = useState(false)
  const [isThanked, setIsThanked] = useState(false)
  const [sent, setSent] = useState<FeedbackDraft | null>(null)

  const submit = useAction({
    send: (draft: FeedbackDraft) => deliver(draft, ({ input, key }) => api.feedback.submit(input, key)),
    onDone: (_, sent) => {
      setScreenshot(now => (now === sent.screenshot ? null : now))
      setIsThanked(true)
      onSent()
    },
    inline: true,
    isRepeatable: true,
  })
  const trySubmit = () => {
    // It would go without the picture that the user has chosen.
    if (isReading) return
    if (text.trim() === '') return setIsEmpty(true)
    setIsThanked(false)
    setSent({ text, withDiagnostics, screenshot })
    submit.run({ text, withDiagnostics, screenshot })
  }
  const isAllOnItsWay = submit.busy && sent?.text === text && sent.screenshot === screenshot
  useLeaveGuard(isAllOnItsWay, leave => {
    toast(t('反馈正在送出，没送到会告诉你'))
    leave()
  })
  const write = (written: string) => {
    setText(written)
    setIsEmpty(false)
    setIsThanked(false)
  }

  return (
    <Card aria-label={t('提交反馈')}>
      <Form onSubmit={trySubmit}>
        <p className="qc-feedback-lead">
          {t('你的每一条反馈都会直达开发者。遇到的问题、不顺手的地方、想要的功能，都欢迎写在这里。')}
        </p>
        <Field
          label={t('反馈内容')}
          count={[text.length, FEEDBACK_MAX_CHARS]}
          error={isEmpty ? t('请先写下你的问题或建议') : null}
        >
          <TextArea
            rows={6}
            maxLength={FEEDBACK_MAX_CHARS}
            placeholder={t('说说你遇到的问题或建议…')}
            value={text}
            onChange={write}
          />
        </Field>
        <SwitchRow
          label={t('附带诊断日志')}
          note={t('运行错误记录与设备信息，帮助更快定位问题；不含聊天内容')}
          checked={withDiagnostics}
          onChange={setWithDiagnostics}
        />
        <ScreenshotField
          value={screenshot}
          onChange={setScreenshot}
          isReading={isReading}
          onReading={setIsReading}
        />
        {submit.error && (
          <Banner
            tone="danger"
            action={
              submit.error.retryable && (
                <Button small className="is-action" onClick={trySubmit}>
                  {t('重试')}
                </Button>
              )
            }
          >
            {submit.error.message}
          </Banner>
        )}
        {isThanked && (
          <p className="qc-feedback-thanks" role="status">
            {t('已收到你的反馈，谢谢。如有补充，可以再提交一条。')}
          </p>
        )}
        <BusyButton type="submit" variant="primary" block busy={submit.busy} disabled={isReading}>
          {t('提交反馈')}
        </BusyButton>
        <p className="qc-hint">
          {t('提交时会附带应用版本与使用端（网页 / 安卓），方便我们按版本定位问题。')}
        </p>
      </Form>
      <LeaveGuard
        held={!isAllOnItsWay && ((text.trim() !== '' && text !== prefill) || screenshot !== null)}
      />
    </Card>
  )
}
