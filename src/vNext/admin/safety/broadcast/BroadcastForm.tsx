import { useState } from 'react'
import type { BroadcastInput } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useAction } from '../../../shell/kit/data/useAction'
import {
  BusyButton,
  Card,
  ConfirmDialog,
  Field,
  FieldError,
  Form,
  LeaveGuard,
  TextArea,
  TextInput,
  useToast,
} from '../../../shell/kit/ui'
import { QuietLabel } from '../../shared/QuietLabel'
import './broadcastForm.css'
import type { Broadcast, BroadcastChannel } from './channels'
import { ImageField } from './ImageField'
import { useBroadcastImage } from './useBroadcastImage'

const MAX_TITLE = 100

interface BroadcastFormProps {
  readonly channel: BroadcastChannel
  readonly onPublished: (created: Broadcast) => void
  /** No answer came: it may have reached the users all the same. */
  readonly onUnanswered: () => void
}

export function BroadcastForm({ channel, onPublished, onUnanswered }: BroadcastFormProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [draft, setDraft] = useState({ title: '', content: '' })
  const [isAsking, setIsAsking] = useState(false)
  const [isRefused, setIsRefused] = useState(false)
  const picker = useBroadcastImage()
  const { texts, maxContent } = channel
  const title = draft.title.trim()
  const content = draft.content.trim()

  const publish = useAction({
    send: (input: BroadcastInput, key) => channel.publish(api, input, key),
    onDone: created => {
      toast(t(texts.published))
      setDraft({ title: '', content: '' })
      picker.clear()
      setIsAsking(false)
      onPublished(created)
    },
    onUnanswered,
    onFail: () => {
      setIsAsking(false)
      return false
    },
    key: { name: channel.actionName, life: 'unchanged' },
    inline: true,
  })
  const clearError = () => {
    setIsRefused(false)
    publish.clearError()
  }
  const edit = (change: Partial<typeof draft>) => {
    setDraft(now => ({ ...now, ...change }))
    clearError()
  }
  const confirm = () => {
    if (!picker.canPublish()) return
    if (content === '') {
      // The browser's "undo" reaches the text behind the question.
      setIsRefused(true)
      setIsAsking(false)
      return
    }
    publish.run({ content, ...(title && { title }), ...(picker.image && { image: picker.image }) })
  }

  const error = isRefused ? t(texts.noContent) : publish.error?.message
  return (
    <Card aria-label={t(texts.compose)}>
      <Form onSubmit={() => setIsAsking(true)}>
        <fieldset disabled={publish.busy} className="qc-broadcast-fields">
          <Field className="qc-admin-field" label={<QuietLabel text={t('标题（选填）')} />}>
            <TextInput
              small
              maxLength={MAX_TITLE}
              placeholder={t(texts.titlePlaceholder)}
              value={draft.title}
              onChange={title => edit({ title })}
            />
          </Field>
          <Field
            className="qc-admin-field"
            label={t(texts.content)}
            hint={t(texts.contentHint, { n: content.length, max: maxContent })}
          >
            <TextArea
              className="is-sm"
              rows={5}
              maxLength={maxContent}
              placeholder={t(texts.contentPlaceholder)}
              value={draft.content}
              onChange={content => edit({ content })}
            />
          </Field>
          <ImageField picker={picker} hint={t(texts.pictureHint)} onPick={clearError} />
        </fieldset>
        {error && <FieldError>{error}</FieldError>}
        <BusyButton
          type="submit"
          variant="primary"
          small
          className="qc-broadcast-publish"
          busy={publish.busy}
          disabled={content === '' || picker.processing || picker.error !== null}
        >
          {t(texts.publish)}
        </BusyButton>
      </Form>
      <ConfirmDialog
        open={isAsking}
        title={t(texts.publishTitle)}
        message={
          (title ? t(texts.publishNamed, { title }) : t(texts.publishUnnamed)) +
          (picker.image ? t(texts.withPicture) : '')
        }
        confirmText="act.publish"
        pending={publish.busy}
        onConfirm={confirm}
        onCancel={() => setIsAsking(false)}
      />
      <LeaveGuard
        held={title !== '' || content !== '' || picker.image !== null}
        isSending={publish.busy}
        title={t('放弃未保存的修改？')}
        message={t('现在关掉的话，刚写的内容会丢掉。')}
        confirmText="放弃"
      />
    </Card>
  )
}
