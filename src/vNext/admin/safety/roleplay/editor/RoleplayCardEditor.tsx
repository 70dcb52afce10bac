import type { CSSProperties } from 'react'
import type { AdminRoleCard, RoleCardType } from '../../../../core/api/types'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { voiceLabel } from '../../../../roleplay/cardWriting'
import {
  BusyButton,
  ConflictDialog,
  classes,
  Dialog,
  Field,
  Form,
  Select,
  TextArea,
  TextInput,
} from '../../../../shell/kit/ui'
import { CardMedia } from './CardMedia'
import './cardEditor.css'
import { CARD_FIELDS, CARD_TEXT_FIELDS, CARD_VOICES } from './cardForm'
import { useCardEditor } from './useCardEditor'

const FORM = 'role-card'

interface RoleplayCardEditorProps {
  /** Null for a new card, which is one of the house. */
  readonly card: AdminRoleCard | null
  /** Made here a moment ago: its pictures come next. */
  readonly isNew: boolean
  readonly type: RoleCardType
  /** The card has just been made, or has other pictures: it stays open for more of them. */
  readonly onCard: (card: AdminRoleCard) => void
  readonly onClose: () => void
  /** After a known card was changed. */
  readonly onSaved: () => void
}

/** Open while it is mounted, for one card: made, it needs another editor. */
export function RoleplayCardEditor({ card, isNew, type, onCard, onClose, onSaved }: RoleplayCardEditorProps) {
  const { t } = useI18n()
  const editor = useCardEditor({ card, type, onCard, onSaved })
  const { form, change, busy } = editor
  const newTitle = type === 'script' ? '新建官方剧本' : '新建官方角色'

  return (
    <Dialog
      open
      onClose={() => {
        editor.giveUp()
        onClose()
      }}
      title={card ? t('编辑「{name}」', { name: card.name }) : t(newTitle)}
      width={640}
      className={classes('is-editor', isNew && 'is-continued')}
      dirty={editor.isChanged}
      closeDisabled={busy}
      error={editor.error?.message}
      footer={
        <BusyButton type="submit" form={FORM} variant="primary" small busy={busy}>
          {t(card ? '保存' : '创建')}
        </BusyButton>
      }
    >
      <Form id={FORM} className="qc-rp-editor" onSubmit={editor.save}>
        {/* What is typed while the card is on its way would be lost. */}
        <fieldset disabled={busy}>
          {CARD_TEXT_FIELDS.filter(({ only = type }) => only === type).map(({ name, note, max, rows }) => (
            <Field
              key={name}
              label={t(CARD_FIELDS[name].label) + (note ? t('（{note}）', { note: t(note) }) : '')}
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
          ))}
          <div className="qc-rp-editor-row">
            <Field label={t(CARD_FIELDS.voiceId.label)}>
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
            <Field label={t(CARD_FIELDS.tags.label)}>
              <TextInput small autoComplete="off" value={form.tags} onChange={tags => change({ tags })} />
            </Field>
            <Field label={t(CARD_FIELDS.sortOrder.label)}>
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
          isNew={isNew}
          voiceId={form.voiceId}
          hasOpening={form.firstMes.trim() !== ''}
          onChanged={onCard}
        />
      )}
      <ConflictDialog conflict={editor.conflict} />
    </Dialog>
  )
}
