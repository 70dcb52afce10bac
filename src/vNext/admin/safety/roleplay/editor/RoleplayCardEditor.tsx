import type { CSSProperties } from 'react'
import type { AdminRoleCard, RoleCardType } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { voiceLabel } from '../../../../roleplay/cardWriting'
import { BusyButton, Dialog, Field, Form, Select, TextArea, TextInput } from '../../../../shell/kit/ui'
import { CardMedia } from './CardMedia'
import './cardEditor.css'
import { CARD_TEXT_FIELDS, CARD_VOICES } from './cardForm'
import { useCardEditor } from './useCardEditor'

const FORM = 'role-card'

interface RoleplayCardEditorProps {
  /** Null for a new card, which is one of the house. */
  readonly card: AdminRoleCard | null
  readonly type: RoleCardType
  readonly onClose: () => void
  /** After a known card was changed; a new one stays open, for its pictures. */
  readonly onSaved: () => void
}

/** Open while it is mounted. */
export function RoleplayCardEditor({ card: opened, type, onClose, onSaved }: RoleplayCardEditorProps) {
  const { t } = useI18n()
  const { card, adopt, form, change, isChanged, save, isSaving, refusal } = useCardEditor({
    card: opened,
    type,
    onSaved,
  })
  const newTitle = type === 'script' ? '新建官方剧本' : '新建官方角色'

  return (
    <Dialog
      open
      onClose={onClose}
      title={card ? t('编辑「{name}」', { name: card.name }) : t(newTitle)}
      width={640}
      className="is-editor"
      dirty={isChanged}
      closeDisabled={isSaving}
      error={refusal}
      footer={
        <BusyButton type="submit" form={FORM} variant="primary" small busy={isSaving}>
          {t(card ? '保存' : '创建')}
        </BusyButton>
      }
    >
      <Form id={FORM} className="qc-rp-editor" onSubmit={save}>
        {/* What is typed while the card is on its way would be lost. */}
        <fieldset disabled={isSaving}>
          {CARD_TEXT_FIELDS.filter(({ only = type }) => only === type).map(
            ({ name, label, note, max, rows }) => (
              <Field
                key={name}
                label={note ? t(label) + t('（{note}）', { note: t(note) }) : t(label)}
                {...(rows && { count: [form[name].length, max] })}
              >
                {rows ? (
                  <TextArea
                    rows={rows}
                    style={{ '--rows': rows } as CSSProperties}
                    maxLength={max}
                    value={form[name]}
                    onChange={text => change({ [name]: text })}
                  />
                ) : (
                  <TextInput
                    small
                    autoComplete="off"
                    maxLength={max}
                    value={form[name]}
                    onChange={text => change({ [name]: text })}
                  />
                )}
              </Field>
            ),
          )}
          <div className="qc-rp-editor-row">
            <Field label={t('音色')}>
              <Select
                small
                value={form.voiceId}
                onChange={voiceId => change({ voiceId })}
                options={[
                  { value: '', label: t('不配语音') },
                  ...CARD_VOICES.map(id => ({ value: id, label: t(voiceLabel(id)) })),
                ]}
              />
            </Field>
            <Field label={t('标签')}>
              <TextInput small autoComplete="off" value={form.tags} onChange={tags => change({ tags })} />
            </Field>
            <Field label={t('排序号')}>
              <TextInput
                small
                inputMode="numeric"
                autoComplete="off"
                value={form.sortOrder}
                onChange={sortOrder => change({ sortOrder })}
              />
            </Field>
          </div>
        </fieldset>
      </Form>
      {card && (
        <CardMedia
          card={card}
          isNew={opened === null}
          voiceId={form.voiceId}
          hasOpening={form.firstMes.trim() !== ''}
          onChanged={adopt}
        />
      )}
    </Dialog>
  )
}
