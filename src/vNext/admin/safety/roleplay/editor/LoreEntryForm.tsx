import { useRef, useState } from 'react'
import { LORE_MODES, type LoreEntry, type LoreInput } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import {
  isLoreComplete,
  LORE_MODE_TEXTS,
  type LoreForm,
  loreForm,
  loreInput,
} from '../../../../roleplay/cardWriting'
import { useAction } from '../../../../shell/kit/data/useAction'
import {
  BusyButton,
  Button,
  Checkbox,
  Dialog,
  Field,
  Form,
  Select,
  TextArea,
  TextInput,
} from '../../../../shell/kit/ui'

const FORM = 'lore-entry'
const MAX_NAME = 24
const MAX_CONTENT = 2000

interface LoreEntryFormProps {
  readonly cardId: string
  /** Null for a new entry. */
  readonly entry: LoreEntry | null
  readonly onClose: () => void
  readonly onSaved: () => void
  /** No answer came: the entry may be there all the same. */
  readonly onUnanswered: () => void
}

/** Open while it is mounted. */
export function LoreEntryForm({ cardId, entry, onClose, onSaved, onUnanswered }: LoreEntryFormProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const [initial] = useState(() => loreForm(entry))
  const [form, setForm] = useState(initial)
  const change = (patch: Partial<LoreForm>) => setForm(form => ({ ...form, ...patch }))
  // These calls take no idempotency key: a new entry whose answer was lost may be there, and is changed then.
  const id = useRef(entry?.id)
  const unanswered = useRef<LoreInput | null>(null)
  const save = useAction({
    send: async (form: LoreForm) => {
      const input = loreInput(form)
      const lost = unanswered.current
      if (!id.current && lost) {
        const entries = await admin.roleplayLore(cardId)
        id.current = entries.find(({ name, content }) => name === lost.name && content === lost.content)?.id
      }
      if (id.current) return admin.updateRoleplayLore(cardId, id.current, input)
      unanswered.current = input
      return admin.createRoleplayLore(cardId, input)
    },
    onDone: onSaved,
    onUnanswered,
    inline: ({ code }) => code === 'PROMPT_BLOCKED',
  })
  const words = LORE_MODE_TEXTS[form.mode]?.words

  return (
    <Dialog
      open
      onClose={onClose}
      title={t(entry ? '编辑条目' : '添加条目')}
      className="is-editor"
      dirty={form !== initial}
      closeDisabled={save.busy}
      error={save.error?.message}
      footer={
        <>
          <Button variant="ghost" small disabled={save.busy} onClick={onClose}>
            {t('取消')}
          </Button>
          <BusyButton
            type="submit"
            form={FORM}
            variant="primary"
            small
            busy={save.busy}
            disabled={!isLoreComplete(form)}
          >
            {t('保存（先过机审）')}
          </BusyButton>
        </>
      }
    >
      <Form id={FORM} className="qc-rp-editor" onSubmit={() => isLoreComplete(form) && save.run(form)}>
        <fieldset disabled={save.busy}>
          <Field label={t('条目名')}>
            <TextInput
              small
              autoComplete="off"
              maxLength={MAX_NAME}
              value={form.name}
              onChange={name => change({ name })}
            />
          </Field>
          <Field label={t('进场方式')}>
            <Select
              small
              value={form.mode}
              onChange={mode => change({ mode })}
              options={LORE_MODES.map(mode => ({ value: mode, label: t(LORE_MODE_TEXTS[mode].choice) }))}
            />
          </Field>
          {words && (
            <Field label={t(words.label)}>
              <TextInput
                small
                autoComplete="off"
                value={form.keywords}
                onChange={keywords => change({ keywords })}
              />
            </Field>
          )}
          <Field label={t('条目内容')} count={[form.content.length, MAX_CONTENT]}>
            <TextArea
              rows={4}
              maxLength={MAX_CONTENT}
              value={form.content}
              onChange={content => change({ content })}
            />
          </Field>
          <Checkbox checked={form.enabled} onChange={enabled => change({ enabled })}>
            {t('启用（停用的条目不进对话）')}
          </Checkbox>
        </fieldset>
      </Form>
    </Dialog>
  )
}
