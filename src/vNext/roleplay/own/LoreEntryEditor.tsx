import { LORE_MODES, type LoreEntry, type OwnerRoleCard } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { createApiError } from '../../core/errors'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useEditor } from '../../shell/kit/data/useEditor'
import { Checkbox, Picks } from '../../shell/kit/ui'
import { isRefusedText, loreEditor } from './editors'
import { hasLoreWords, isLoreComplete, LORE_FIELDS, loreForm, loreInput } from './loreForm'
import { LORE_MODE_TEXTS } from './loreModes'
import { OwnField, OwnFormSheet } from './OwnFormSheet'

interface LoreEntryEditorProps {
  readonly open: boolean
  readonly card: OwnerRoleCard
  /** Null for a new entry. */
  readonly entry: LoreEntry | null
  readonly onClose: () => void
  readonly onSaved: () => void
}

export function LoreEntryEditor({ open, card, entry, onClose, onSaved }: LoreEntryEditorProps) {
  const { t } = useI18n()
  const { roleplay } = useApi()
  const editor = useEditor({
    name: loreEditor(card),
    stored: entry,
    idOf: ({ id }) => id,
    formOf: loreForm,
    fields: LORE_FIELDS,
    read: async ({ id }) => (await roleplay.lore(card.id)).find(entry => entry.id === id),
    findMade: async form => {
      const { name, content } = loreInput(form)
      return (await roleplay.lore(card.id)).find(made => made.name === name && made.content === content)
    },
    send: async ({ form, now, isSaved }) => {
      // Another tab may have removed the words that the new way of coming up needs.
      if (!isLoreComplete(form)) {
        throw createApiError({ code: 'CONFLICT', message: t('触发词刚在别处被删掉了，请补上') })
      }
      const input = loreInput(form)
      if (!now) return roleplay.createLore(card.id, input)
      // Any change takes the card off the shelf.
      if (isSaved) return now
      return roleplay.updateLore(card.id, now.id, input)
    },
    onSaved,
    inline: isRefusedText,
  })
  const { form, change } = editor
  const words = LORE_MODE_TEXTS[form.mode]?.words

  return (
    <OwnFormSheet
      open={open}
      title={t(entry ? '编辑条目' : '添加条目')}
      editor={editor}
      dirty={entry ? editor.isChanged : hasLoreWords(form)}
      isComplete={isLoreComplete(form)}
      onClose={onClose}
    >
      <OwnField
        label={t('条目名')}
        note={t('≤{n} 字', { n: 24 })}
        max={24}
        placeholder={t('如：雾岛、塔子的往事')}
        value={form.name}
        onChange={name => change({ name })}
      />
      <div className="qc-field">
        <span className="qc-label">{t('进场方式')}</span>
        <Picks
          label={t('进场方式')}
          value={form.mode}
          onChange={mode => change({ mode })}
          options={LORE_MODES.map(mode => ({ value: mode, label: t(LORE_MODE_TEXTS[mode].choice) }))}
        />
      </div>
      {words && (
        <OwnField
          label={t(words.label)}
          placeholder={t(words.placeholder)}
          hint={words.hint && t(words.hint)}
          value={form.keywords}
          onChange={keywords => change({ keywords })}
        />
      )}
      <OwnField
        label={t('条目内容')}
        note={t('≤{n} 字', { n: 2000 })}
        max={2000}
        rows={4}
        placeholder={t('这条设定的正文，AI 进场时会遵守它')}
        value={form.content}
        onChange={content => change({ content })}
      />
      <Checkbox checked={form.enabled} onChange={enabled => change({ enabled })}>
        {t('启用（停用的条目不进对话）')}
      </Checkbox>
    </OwnFormSheet>
  )
}
