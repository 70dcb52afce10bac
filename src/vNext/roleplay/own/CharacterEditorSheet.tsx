import type { OwnerRoleCard } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { Banner, Field, Select, useToast } from '../../shell/kit/ui'
import { voiceLabel } from '../hall/voices'
import { type CharacterForm, characterForm, characterInput, isCharacterComplete } from './characterForm'
import { OwnField, OwnFormSheet } from './OwnFormSheet'
import { LONG_TOAST_MS, useOwnForm } from './useOwnForm'

interface TextField {
  readonly name: keyof CharacterForm
  readonly label: string
  readonly note?: string
  readonly max: number
  readonly rows?: number
  readonly placeholder?: string
}

const TEXT_FIELDS: readonly TextField[] = [
  { name: 'name', label: '名字', note: '≤{n} 字', max: 24, placeholder: '给角色起个名字' },
  { name: 'intro', label: '一句话简介', max: 60, placeholder: '广场卡面上的一句话（仅自己可见）' },
  {
    name: 'description',
    label: '人设正文',
    note: '必填',
    max: 6000,
    rows: 6,
    placeholder: '性格、背景、说话风格…可用 {{char}} 指代角色、{{user}} 指代你',
  },
  { name: 'scenario', label: '场景设定', note: '可选', max: 2000, rows: 2 },
  {
    name: 'firstMes',
    label: '开场白',
    note: '必填',
    max: 2000,
    rows: 3,
    placeholder: '角色见到你的第一句话，*星号内是动作*',
  },
  { name: 'mesExample', label: '示例对话', note: '可选，教角色口癖', max: 4000, rows: 3 },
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
  const form = useOwnForm({
    open,
    kind: 'character',
    id: card?.id,
    start: characterForm(card),
    slight: card ? [] : ['voiceId'],
    findMade: async values => {
      const { name, description, firstMes } = characterInput(values)
      const own = await roleplay.mine('character')
      return own.find(
        made => made.name === name && made.description === description && made.firstMes === firstMes,
      )?.id
    },
    findNow: async () => {
      const now = (await roleplay.mine('character')).find(({ id }) => id === card?.id)
      return now && characterForm(now)
    },
    send: (values, { madeId }) => {
      const body = characterInput(values)
      const id = card?.id ?? madeId
      return id ? roleplay.update(id, body) : roleplay.createCharacter(body)
    },
    onSaved: ({ status }) => {
      if (!card) toast(t('角色已创建'))
      else if (card.status === 'published' && status === 'hidden') {
        toast(t('已保存。因内容有改动，已自动撤回广场，重新申请后再上架'), LONG_TOAST_MS)
      } else toast(t('已保存'))
      onSaved()
    },
  })
  const { values, change } = form

  return (
    <OwnFormSheet
      open={open}
      title={t(card ? '编辑角色' : '自建角色')}
      form={form}
      isComplete={isCharacterComplete(values)}
      onClose={onClose}
    >
      {card?.status === 'published' && (
        <Banner>{t('提示：这个角色已上架，保存改动会自动撤回广场，重新申请后再上架。')}</Banner>
      )}
      {TEXT_FIELDS.map(({ name, label, note, max, rows, placeholder }) => (
        <OwnField
          key={name}
          label={t(label)}
          note={note && t(note, { n: max })}
          max={max}
          rows={rows}
          placeholder={placeholder && t(placeholder)}
          value={values[name]}
          onChange={text => change({ [name]: text })}
        />
      ))}
      <Field label={t('音色')}>
        <Select
          value={values.voiceId}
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
        value={values.tags}
        onChange={tags => change({ tags })}
      />
    </OwnFormSheet>
  )
}
