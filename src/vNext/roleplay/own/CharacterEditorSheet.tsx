import type { OwnerRoleCard } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { changedFields } from '../../shell/kit/data/mergeChanges'
import { useEditor } from '../../shell/kit/data/useEditor'
import { Banner, Field, Select, useToast } from '../../shell/kit/ui'
import { voiceLabel } from '../hall/voices'
import {
  CHARACTER_FIELDS,
  type CharacterForm,
  characterForm,
  characterInput,
  hasCharacterWords,
  isCharacterComplete,
} from './characterForm'
import { CHARACTER_EDITOR, isRefusedText, LONG_TOAST_MS } from './editors'
import { OwnField, OwnFormSheet } from './OwnFormSheet'

interface TextField {
  readonly name: keyof CharacterForm
  readonly note?: string
  readonly max: number
  readonly rows?: number
  readonly placeholder?: string
}

const TEXT_FIELDS: readonly TextField[] = [
  { name: 'name', note: '≤{n} 字', max: 24, placeholder: '给角色起个名字' },
  { name: 'intro', max: 60, placeholder: '广场卡面上的一句话（仅自己可见）' },
  {
    name: 'description',
    note: '必填',
    max: 6000,
    rows: 6,
    placeholder: '性格、背景、说话风格…可用 {{char}} 指代角色、{{user}} 指代你',
  },
  { name: 'scenario', note: '可选', max: 2000, rows: 2 },
  {
    name: 'firstMes',
    note: '必填',
    max: 2000,
    rows: 3,
    placeholder: '角色见到你的第一句话，*星号内是动作*',
  },
  { name: 'mesExample', note: '可选，教角色口癖', max: 4000, rows: 3 },
]

interface CharacterEditorSheetProps {
  readonly open: boolean
  /** Null for a new character. */
  readonly card: OwnerRoleCard | null
  readonly voices: readonly string[]
  readonly onClose: () => void
  readonly onSaved: () => void
}

export function CharacterEditorSheet({ open, card, voices, onClose, onSaved }: CharacterEditorSheetProps) {
  const { t } = useI18n()
  const { roleplay } = useApi()
  const toast = useToast()
  const editor = useEditor({
    name: CHARACTER_EDITOR,
    stored: card,
    idOf: ({ id }) => id,
    formOf: characterForm,
    fields: CHARACTER_FIELDS,
    read: async ({ id }) => (await roleplay.mine('character')).find(own => own.id === id),
    findMade: async form => {
      const { name, description, firstMes } = characterInput(form)
      const own = await roleplay.mine('character')
      return own.find(
        made => made.name === name && made.description === description && made.firstMes === firstMes,
      )
    },
    send: async ({ form, now, isSaved }) => {
      const input = characterInput(form)
      if (!now) return roleplay.createCharacter(input)
      // Any change takes it off the shelf.
      if (isSaved) return now
      return roleplay.update(now.id, changedFields(characterInput(characterForm(now)), input))
    },
    onSaved: ({ status }) => {
      if (!card) toast(t('角色已创建'))
      else if (card.status === 'published' && status === 'hidden') {
        toast(t('已保存。因内容有改动，已自动撤回广场，重新申请后再上架'), LONG_TOAST_MS)
      } else toast(t('已保存'))
      onSaved()
    },
    inline: isRefusedText,
  })
  const { form, change } = editor

  return (
    <OwnFormSheet
      open={open}
      title={t(card ? '编辑角色' : '自建角色')}
      editor={editor}
      dirty={card ? editor.isChanged : hasCharacterWords(form)}
      isComplete={isCharacterComplete(form)}
      onClose={onClose}
    >
      {card?.status === 'published' && (
        <Banner>{t('提示：这个角色已上架，保存改动会自动撤回广场，重新申请后再上架。')}</Banner>
      )}
      {TEXT_FIELDS.map(({ name, note, max, rows, placeholder }) => (
        <OwnField
          key={name}
          label={t(CHARACTER_FIELDS[name].label)}
          note={note && t(note, { n: max })}
          max={max}
          rows={rows}
          placeholder={placeholder && t(placeholder)}
          value={form[name]}
          onChange={text => change({ [name]: text })}
        />
      ))}
      <Field label={t('音色')}>
        <Select
          value={form.voiceId}
          onChange={voiceId => change({ voiceId })}
          options={[
            { value: '', label: t('不配语音') },
            ...voices.map(id => ({ value: id, label: t(voiceLabel(id)) })),
          ]}
        />
      </Field>
      <OwnField
        label={t('标签')}
        note={t('空格分隔，至多 8 个')}
        placeholder={t('古风 治愈')}
        value={form.tags}
        onChange={tags => change({ tags })}
      />
    </OwnFormSheet>
  )
}
