import { LORE_MODES, type LoreEntry } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { createApiError } from '../../../../core/errors'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import {
  isLoreComplete,
  LORE_FIELDS,
  LORE_MODE_TEXTS,
  loreForm,
  loreInput,
} from '../../../../roleplay/cardWriting'
import { useEditor } from '../../../../shell/kit/data/useEditor'
import { Checkbox, Field, Form, Select, TextArea, TextInput } from '../../../../shell/kit/ui'
import { EditorDialog } from '../../../shared/EditorDialog'

const FORM = 'lore-entry'
const MAX_NAME = 24
const MAX_CONTENT = 2000

/** In drafts. */
export const loreEditor = (cardId: string): string => `roleplay-lore.${cardId}`

interface LoreEntryFormProps {
  readonly cardId: string
  /** Null for a new entry. */
  readonly entry: LoreEntry | null
  readonly onClose: () => void
  readonly onSaved: () => void
}

/** Open while it is mounted. */
export function LoreEntryForm({ cardId, entry, onClose, onSaved }: LoreEntryFormProps) {
  const { t } = useI18n()
  const { admin } = useApi()
  const editor = useEditor({
    name: loreEditor(cardId),
    stored: entry,
    idOf: ({ id }) => id,
    formOf: loreForm,
    fields: LORE_FIELDS,
    read: async ({ id }) => (await admin.roleplayLore(cardId)).find(entry => entry.id === id),
    findMade: async form => {
      const { name, content } = loreInput(form)
      return (await admin.roleplayLore(cardId)).find(made => made.name === name && made.content === content)
    },
    send: async ({ form, now }) => {
      // The author may have removed the words that the new way of coming up needs.
      if (!isLoreComplete(form))
        throw createApiError({ code: 'CONFLICT', message: t('触发词刚在别处被删掉了，请补上') })
      const input = loreInput(form)
      return now ? admin.updateRoleplayLore(cardId, now.id, input) : admin.createRoleplayLore(cardId, input)
    },
    onSaved,
    inline: ({ code }) => code === 'PROMPT_BLOCKED',
  })
  const { form, change } = editor
  const words = LORE_MODE_TEXTS[form.mode]?.words

  return (
    <EditorDialog
      title={t(entry ? '编辑条目' : '添加条目')}
      submitText={t('保存（先过机审）')}
      formId={FORM}
      editor={editor}
      canSubmit={isLoreComplete(form)}
      onClose={onClose}
    >
      <Form id={FORM} className="qc-rp-editor" onSubmit={() => isLoreComplete(form) && editor.save()}>
        <fieldset disabled={editor.busy}>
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
    </EditorDialog>
  )
}
