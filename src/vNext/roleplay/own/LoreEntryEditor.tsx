import { LORE_MODES, type LoreEntry } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Checkbox, Picks } from '../../shell/kit/ui'
import { isLoreComplete, loreForm, loreInput } from './loreForm'
import { LORE_MODE_TEXTS } from './loreModes'
import { OwnField, OwnFormSheet } from './OwnFormSheet'
import { useOwnForm } from './useOwnForm'

interface LoreEntryEditorProps {
  readonly open: boolean
  readonly cardId: string
  /** Null for a new entry. */
  readonly entry: LoreEntry | null
  readonly onClose: () => void
  readonly onSaved: () => void
}

export function LoreEntryEditor({ open, cardId, entry, onClose, onSaved }: LoreEntryEditorProps) {
  const { t } = useI18n()
  const { roleplay } = useApi()
  const form = useOwnForm({
    open,
    kind: `lore.${cardId}`,
    id: entry?.id,
    start: loreForm(entry),
    slight: entry ? [] : ['mode', 'enabled'],
    findMade: async values => {
      const { name, content } = loreInput(values)
      const entries = await roleplay.lore(cardId)
      return entries.find(made => made.name === name && made.content === content)?.id
    },
    findNow: async () => {
      const now = (await roleplay.lore(cardId)).find(({ id }) => id === entry?.id)
      return now && loreForm(now)
    },
    send: (values, { madeId }) => {
      const body = loreInput(values)
      const id = entry?.id ?? madeId
      return id ? roleplay.updateLore(cardId, id, body) : roleplay.createLore(cardId, body)
    },
    onSaved,
  })
  const { values, change } = form
  const words = LORE_MODE_TEXTS[values.mode]?.words

  return (
    <OwnFormSheet
      open={open}
      title={t(entry ? '编辑条目' : '添加条目')}
      form={form}
      isComplete={isLoreComplete(values)}
      onClose={onClose}
    >
      <OwnField
        label={t('条目名')}
        note={t('≤{n} 字', { n: 24 })}
        max={24}
        placeholder={t('如：雾岛、塔子的往事')}
        value={values.name}
        onChange={name => change({ name })}
      />
      <div className="qc-field">
        <span className="qc-label">{t('进场方式')}</span>
        <Picks
          label={t('进场方式')}
          value={values.mode}
          onChange={mode => change({ mode })}
          options={LORE_MODES.map(mode => ({ value: mode, label: t(LORE_MODE_TEXTS[mode].choice) }))}
        />
      </div>
      {words && (
        <OwnField
          label={t(words.label)}
          placeholder={t(words.placeholder)}
          hint={words.hint && t(words.hint)}
          value={values.keywords}
          onChange={keywords => change({ keywords })}
        />
      )}
      <OwnField
        label={t('条目内容')}
        note={t('≤{n} 字', { n: 2000 })}
        max={2000}
        rows={4}
        placeholder={t('这条设定的正文，AI 进场时会遵守它')}
        value={values.content}
        onChange={content => change({ content })}
      />
      <Checkbox checked={values.enabled} onChange={enabled => change({ enabled })}>
        {t('启用（停用的条目不进对话）')}
      </Checkbox>
    </OwnFormSheet>
  )
}
