import { useState } from 'react'
import type { BroadcastInput } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { sha256Fingerprint } from '../../../core/idempotency'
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
import { useUnsent } from '../../shared/useUnsent'
import './broadcastForm.css'
import type { Broadcast, BroadcastChannel } from './channels'
import { ImageField } from './ImageField'
import { useBroadcastImage } from './useBroadcastImage'

const MAX_TITLE = 100
const BLANK = { title: '', content: '', hasPicture: false }

interface BroadcastFormProps {
  readonly channel: BroadcastChannel
  readonly onPublished: (created: Broadcast) => void
}

export function BroadcastForm({ channel, onPublished }: BroadcastFormProps) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const { form, change, deliver } = useUnsent(channel.actionName, BLANK)
  const [isAsking, setIsAsking] = useState(false)
  const [isRefused, setIsRefused] = useState(false)
  const { texts, maxContent } = channel
  const title = form.title.trim()
  const content = form.content.trim()

  const publish = useAction({
    send: async (input: BroadcastInput) => {
      // The key is kept with what it was made for, and a picture is too large for that.
      const image = input.image && (await sha256Fingerprint(input.image))
      return deliver({
        input: { ...input, image },
        send: key => channel.publish(api, input, key),
        arrived: BLANK,
      })
    },
    onDone: created => {
      toast(t(texts.published))
      picker.clear()
      setIsAsking(false)
      onPublished(created)
    },
    onFail: () => {
      setIsAsking(false)
      return false
    },
    isRepeatable: true,
    inline: true,
  })
  const edit = (patch: Partial<typeof form>) => {
    change(patch)
    setIsRefused(false)
    publish.clearError()
  }
  const picker = useBroadcastImage({
    isLost: form.hasPicture,
    onChange: hasPicture => edit({ hasPicture }),
  })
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
              value={form.title}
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
              value={form.content}
              onChange={content => edit({ content })}
            />
          </Field>
          <ImageField picker={picker} hint={t(texts.pictureHint)} />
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
      <LeaveGuard held={title !== '' || content !== '' || picker.image !== null} isSending={publish.busy} />
    </Card>
  )
}
