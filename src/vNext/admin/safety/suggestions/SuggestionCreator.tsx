/*
 * Lets an admin write one suggestion and put it into the pool. The form lives in useUnsent, which
 * also wraps the sending; edits go through edit, which drops old messages, and submit checks the
 * form before the request. The rules for the fields are in suggestionForm, while this component
 * decides when they are asked and where their message appears. After success it says when the
 * suggestion takes effect and hands the created record to the page.
 */
import { useState } from 'react'
import { SUGGESTION_CATEGORIES, type Suggestion, type SuggestionInput } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import {
  BusyButton,
  Card,
  DateInput,
  Field,
  FieldError,
  Form,
  LeaveGuard,
  noop,
  TextArea,
  TextInput,
  useToast,
} from '../../../shell/kit/ui'
import { ChoiceField } from '../../shared/ChoiceField'
import { QuietLabel } from '../../shared/QuietLabel'
import { useUnsent } from '../../shared/useUnsent'
import './suggestionCreator.css'
import { SUGGESTION_CATEGORY_LABELS } from './suggestionColumns'
import {
  isSuggestionComplete,
  MAX_PROMPT,
  MAX_TEXT,
  NEW_SUGGESTION,
  needsPrompt,
  nextSuggestion,
  type SuggestionForm,
  suggestionFault,
  suggestionInput,
  type TypedTime,
} from './suggestionForm'

interface SuggestionCreatorProps {
  readonly onCreated: (created: Suggestion) => void
}

export function SuggestionCreator({ onCreated }: SuggestionCreatorProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  // change takes a patch or a function of the current form; trim uses the second, edit the first.
  const { form, change, deliver } = useUnsent('suggestion-create', NEW_SUGGESTION)
  // A text key from the form's own check, kept apart from the request's error, which is ready
  // text.
  const [fault, setFault] = useState<string | null>(null)

  const create = useAction({
    send: (input: SuggestionInput) =>
      deliver({
        input,
        // The key comes from deliver, not from this component, so it belongs to the input that
        // deliver was given.
        send: key => admin.createSuggestion(input, key),
        // Gets the form as well as the input that was sent, since the two may differ by the time
        // the answer is there.
        arrived: form => nextSuggestion(form, input),
      }),
    onDone: (created, sent) => {
      // Without a start the date is that of 0, in 1970, which is never later than now: the message
      // then says that the suggestion is live. With a start an hour ahead, the message names that
      // time instead.
      const startsAt = new Date(sent.startsAt ?? 0)
      toast(
        startsAt.getTime() > Date.now()
          ? t('已保存，{time} 起进入推荐池', { time: startsAt.toLocaleString('zh-CN') })
          : t('推荐语已上架，用户端下次进入空状态即可能出现'),
      )
      // Runs after the toast and passes on the server's record, which has the id that the page
      // needs for its list.
      onCreated(created)
    },
    isRepeatable: true,
    inline: true,
  })
  // Used for real edits. Both kinds of message go, because they were about the form before this
  // change.
  const edit = (patch: Partial<SuggestionForm>) => {
    change(patch)
    setFault(null)
    create.clearError()
  }
  /** Changes nothing that is sent: what was said about it still holds. */
  const trim = (name: 'text' | 'prompt') => change(form => ({ [name]: form[name].trim() }))
  const submit = () => {
    // The time of the press is passed in, so the start and end are judged against now and not
    // against the moment when the form was last drawn.
    const found = suggestionFault(form, Date.now())
    // Set even when nothing was found, which removes the message of an earlier attempt.
    setFault(found)
    if (!found) create.run(suggestionInput(form))
  }

  // Changes only the label and the placeholder of the prompt here; whether a missing prompt stops
  // the sending is up to suggestionForm.
  const isDrawn = needsPrompt(form.category)
  // The form's own fault comes first, as it is about the latest press; a request's error shows
  // only when there is none.
  const error = fault ? t(fault) : create.error?.message
  // Two gates stand before the request: the button is disabled until isSuggestionComplete agrees,
  // and submit then asks suggestionFault. LeaveGuard counts only text and prompt as something to
  // lose, so a chosen category or time alone does not hold the user back.
  return (
    <Card aria-label={t('新建推荐语')}>
      {/* Only the button sends: Enter would show everybody a chip that is half filled in. */}
      <Form className="qc-suggestion-form" onSubmit={noop}>
        <Field
          className="qc-admin-field"
          label={t('按钮文案')}
          hint={t('{n}/{max} 字 · 显示在聊天空状态的建议按钮上', { n: form.text.length, max: MAX_TEXT })}
        >
          <TextInput
            small
            autoComplete="off"
            maxLength={MAX_TEXT}
            placeholder={t('如：帮我规划一次周末短途旅行')}
            value={form.text}
            onChange={text => edit({ text })}
            onBlur={() => trim('text')}
          />
        </Field>
        <ChoiceField
          label={t('类别')}
          hint={t('聊天/写作点击即发送；文生图/视频跳生成页')}
          options={SUGGESTION_CATEGORIES.map(value => ({
            value,
            label: t(SUGGESTION_CATEGORY_LABELS[value]),
          }))}
          value={form.category}
          onChange={category => edit({ category })}
        />
        <Field
          className="qc-admin-field qc-suggestion-ask"
          label={<QuietLabel text={t(isDrawn ? '预填提示词（该类别必填）' : '预填提示词（选填）')} />}
          hint={t('{n}/{max} 字', { n: form.prompt.length, max: MAX_PROMPT })}
        >
          <TextArea
            className="is-sm"
            rows={3}
            maxLength={MAX_PROMPT}
            placeholder={t(
              isDrawn
                ? '点击建议后带到生成页输入框的完整提示词，如：中国水墨山水，远山如黛……'
                : '留空 = 点击时直接发送按钮文案本身',
            )}
            value={form.prompt}
            onChange={prompt => edit({ prompt })}
            onBlur={() => trim('prompt')}
          />
        </Field>
        <div className="qc-suggestion-window">
          <TimeField
            label={t('生效开始（选填）')}
            time={form.startsAt}
            onChange={startsAt => edit({ startsAt })}
          />
          <TimeField label={t('生效结束（选填）')} time={form.endsAt} onChange={endsAt => edit({ endsAt })} />
        </div>
        {error && <FieldError>{error}</FieldError>}
        <BusyButton
          variant="primary"
          small
          busy={create.busy}
          disabled={!isSuggestionComplete(form)}
          onClick={submit}
        >
          {t('上架推荐语')}
        </BusyButton>
      </Form>
      <LeaveGuard held={form.text.trim() !== '' || form.prompt.trim() !== ''} isSending={create.busy} />
    </Card>
  )
}

interface TimeFieldProps {
  readonly label: string
  /**
   * Carries the typed value together with whether it is incomplete, so that a half-typed time can
   * be told from an empty one.
   */
  readonly time: TypedTime
  readonly onChange: (time: TypedTime) => void
}

function TimeField({ label, time, onChange }: TimeFieldProps) {
  return (
    <Field className="qc-admin-field" label={<QuietLabel text={label} />}>
      <DateInput
        time
        small
        value={time.value}
        // Told again whenever the field is left.
        onChange={(value, isIncomplete) => {
          // Passes on real changes only. A repeated report would reach edit and wipe the message
          // just because the field was left. Both parts are compared, since a time can become
          // incomplete while its value stays the same.
          if (value !== time.value || isIncomplete !== time.isIncomplete) onChange({ value, isIncomplete })
        }}
      />
    </Field>
  )
}
