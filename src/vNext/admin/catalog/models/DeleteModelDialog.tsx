/*
 * Asks before a model is deleted for good, and says what goes with it and what stays. The dialog
 * holds no state: useModelRemoval decides whether it is open, busy or failed, and gets the two
 * presses back.
 */
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { BusyButton, Button, Dialog } from '../../../shell/kit/ui'
import type { ModelRemoval } from './useModelRemoval'

export function DeleteModelDialog({ removal }: { readonly removal: ModelRemoval }) {
  const { t } = useI18n()
  // A null doomed means closed, hence the optional reads below. An error is shown inside the
  // dialog, which stays open for another try.
  const { doomed, busy, error } = removal
  return (
    <Dialog
      open={doomed !== null}
      title={t('删除 {name}？', { name: doomed?.displayName ?? '' })}
      width={420}
      closeDisabled={busy}
      error={error?.message}
      onClose={removal.cancel}
      footer={
        <>
          <Button small variant="ghost" disabled={busy} onClick={removal.cancel}>
            {t('取消')}
          </Button>
          <BusyButton small variant="danger" busy={busy} onClick={removal.confirm}>
            {t('永久删除')}
          </BusyButton>
        </>
      }
    >
      <p>
        {t(
          '这条模型记录会从货架上彻底消失、无法恢复：用户端立即选不到它，它在各定价分组里的成员身份、在上游比价里的映射一并移除。历史会话与消息保留，只是不再标注模型。',
        )}
      </p>
      <p>
        <b>{t('历史账目不受影响')}</b>
        {t(
          '：已产生的账单一行不少、金额分文不动，用量明细里仍显示它当时的名字。删除只是收拾货架。如果只是想让用户暂时看不到它，用「下线」更合适——随时还能再上架。',
        )}
      </p>
      {doomed?.isDefault && (
        <p className="qc-model-warning">{t('这还是 App 初始模型，删除后新用户进来将没有默认模型。')}</p>
      )}
    </Dialog>
  )
}
