import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMultiplier } from '../../../shell/kit/format'
import { ConfirmDialog } from '../../../shell/kit/ui'
import { PriceGuardDialog } from '../../shared/priceGuard'
import type { GroupActions } from './useGroupActions'

/** What is asked before a group is taken off, becomes the default or comes back below cost. */
export function GroupQuestions({ actions }: { readonly actions: GroupActions }) {
  const { t } = useI18n()
  const { question, isAnswering, confirm, cancel } = actions
  const isArchive = question?.kind === 'archive'
  const name = t(question?.group.name ?? '')
  const multiplier = formatMultiplier(question?.group.multiplierMicros ?? 0)
  return (
    <>
      <ConfirmDialog
        open={question !== null}
        title={t(isArchive ? '停用分组' : '设为默认分组')}
        message={
          isArchive
            ? t('停用「{name}」后，用户端立即不可见、组内定价不再生效；可随时恢复。确认停用？', { name })
            : t('设为默认后，未明确选择分组的用户与请求一律按「{name}」（{multiplier}）计价。确认切换？', {
                name,
                multiplier,
              })
        }
        confirmText={isArchive ? '停用' : '设为默认'}
        danger={isArchive}
        pending={isAnswering}
        onConfirm={confirm}
        onCancel={cancel}
      />
      <PriceGuardDialog
        guard={actions.restoreGuard}
        title={t('确认低于保护价')}
        confirmText="确认按当前价格恢复"
        busy={actions.isRestoring}
      />
    </>
  )
}
