import type { OwnerRoleCard } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { doneIfGone } from '../../shell/kit/data/doneIfGone'
import { useAction } from '../../shell/kit/data/useAction'
import { ConfirmDialog, useToast } from '../../shell/kit/ui'
import type { useSheetAbout } from '../../shell/kit/ui/modal/useSheetAbout'

interface OwnCardRemovalProps {
  readonly question: ReturnType<typeof useSheetAbout<OwnerRoleCard>>
  /** Text keys; the message names the card as `{name}`. */
  readonly title: string
  readonly message: string
  readonly onRemoved: () => void
}

/** Asks before a character or a script of the user's own goes for good. */
export function OwnCardRemoval({ question, title, message, onRemoved }: OwnCardRemovalProps) {
  const { t } = useI18n()
  const { roleplay } = useApi()
  const toast = useToast()
  const remove = useAction({
    send: (card: OwnerRoleCard) => roleplay.remove(card.id).catch(doneIfGone),
    onDone: () => {
      toast(t('已删除'))
      question.close()
      onRemoved()
    },
    onFail: () => {
      question.close()
      return false
    },
    isRepeatable: true,
  })
  return (
    <ConfirmDialog
      danger
      open={question.isOpen}
      title={t(title)}
      message={t(message, { name: question.subject?.name ?? '' })}
      confirmText="删除"
      pending={remove.busy}
      onConfirm={() => question.subject && remove.run(question.subject)}
      onCancel={question.close}
    />
  )
}
