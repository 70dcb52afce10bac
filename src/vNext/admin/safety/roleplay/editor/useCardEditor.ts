import { useState } from 'react'
import type {
  AdminRoleCard,
  AdminRoleCardInput,
  AdminRoleCardPatch,
  RoleCardType,
} from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useToast } from '../../../../shell/kit/ui'
import { type CardForm, cardForm, cardInput } from './cardForm'

const changesOf = (before: AdminRoleCardInput, now: AdminRoleCardInput): AdminRoleCardPatch =>
  Object.fromEntries(
    Object.entries(now).filter(
      ([name, value]) => JSON.stringify(value) !== JSON.stringify(before[name as keyof AdminRoleCardInput]),
    ),
  )

interface CardEditorOptions {
  /** Null for a new card. */
  readonly card: AdminRoleCard | null
  readonly type: RoleCardType
  readonly onSaved: () => void
}

/** The id is that of the card that is changed; null where one is made. */
type Sent = { readonly form: CardForm } & (
  | { readonly id: null; readonly input: AdminRoleCardInput }
  | { readonly id: string; readonly input: AdminRoleCardPatch }
)

export function useCardEditor({ card: opened, type, onSaved }: CardEditorOptions) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  const [card, setCard] = useState(opened)
  const [form, setForm] = useState(() => cardForm(opened))
  const [saved, setSaved] = useState(form)

  const save = useAction({
    send: (sent: Sent, key) =>
      sent.id === null
        ? api.admin.createRoleplayCard(sent.input, key)
        : api.admin.updateRoleplayCard(sent.id, sent.input),
    // Without an answer nobody knows whether the card was made: the same record keeps its key, and becomes no
    // second card. Once the backend has refused it, the next attempt is a new one.
    key: { name: 'roleplay-create', life: 'answer' },
    targetOf: ({ input }) => JSON.stringify(input),
    inline: ({ code }) => code === 'PROMPT_BLOCKED',
    onDone: (answer, { id, form }) => {
      setCard(answer)
      setSaved(form)
      if (id === null) toast(t('已创建（隐藏中）：补好资产再上架'))
      else {
        toast(t('已保存'))
        onSaved()
      }
    },
  })

  return {
    card,
    adopt: setCard,
    form,
    change: (patch: Partial<CardForm>) => setForm(form => ({ ...form, ...patch })),
    isChanged: Object.entries(form).some(([name, text]) => saved[name as keyof CardForm] !== text),
    save: () => {
      const input = cardInput(type, form)
      // What was not touched here its author may have written anew since the list was read.
      if (card) save.run({ id: card.id, input: changesOf(cardInput(type, saved), input), form })
      else save.run({ id: null, input, form })
    },
    isSaving: save.busy,
    refusal: save.error?.message,
  }
}
