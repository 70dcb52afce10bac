import type { AdminRoleCard, RoleCardType } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import { endsAttempts, toApiError, wasRefused } from '../../../../core/errors'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useDoubt } from '../../../../shell/kit/data/doubt'
import { changedFields, changedNames } from '../../../../shell/kit/data/mergeChanges'
import { useEditor } from '../../../../shell/kit/data/useEditor'
import { useRunGuard } from '../../../../shell/kit/data/useRunGuard'
import { useToast } from '../../../../shell/kit/ui'
import { CARD_FIELDS, cardForm, cardInput } from './cardForm'
import { readCard } from './readCard'

interface CardEditorOptions {
  /** Null for a new card. */
  readonly card: AdminRoleCard | null
  readonly type: RoleCardType
  /** The card has just been made, or is another one now. */
  readonly onCard: (card: AdminRoleCard) => void
  readonly onSaved: () => void
}

export function useCardEditor({ card, type, onCard, onSaved }: CardEditorOptions) {
  const { t } = useI18n()
  const { admin } = useApi()
  const toast = useToast()
  const startRun = useRunGuard()

  useDoubt(async () => {
    const isWanted = startRun()
    try {
      const now = card && (await readCard(admin, card))
      if (now && isWanted()) onCard(now)
    } catch {
      // What is shown stays; that something went wrong has been said already.
    }
  })

  return useEditor({
    name: 'roleplay-create',
    stored: card,
    idOf: ({ id }) => id,
    formOf: cardForm,
    fields: CARD_FIELDS,
    read: card => readCard(admin, card),
    findMade: async form => {
      const { items } = await admin.roleplayCards(type, { q: form.name.trim() })
      return items.find(
        made => made.status === 'hidden' && changedNames(CARD_FIELDS, cardForm(made), form).length === 0,
      )
    },
    send: async ({ form, now, keyFor }) => {
      const input = cardInput(type, form)
      if (now) return admin.updateRoleplayCard(now.id, changedFields(cardInput(type, cardForm(now)), input))
      try {
        return await admin.createRoleplayCard(input, keyFor(input))
      } catch (failure) {
        // The same words may pass another time: that attempt is over, and its key with it.
        const error = toApiError(failure)
        if (wasRefused(error) && endsAttempts(error)) keyFor(null)
        throw failure
      }
    },
    onSaved: saved => {
      if (card) {
        toast(t('已保存'))
        onSaved()
      } else {
        toast(t('已创建（隐藏中）：补好资产再上架'))
        onCard(saved)
      }
    },
    inline: ({ code }) => code === 'PROMPT_BLOCKED',
  })
}
