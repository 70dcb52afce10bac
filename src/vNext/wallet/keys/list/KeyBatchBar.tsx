import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button } from '../../../shell/kit/ui'

interface KeyBatchBarProps {
  readonly count: number
  readonly acting: boolean
  readonly onCopy: () => void
  readonly onDisable: () => void
  readonly onRemove: () => void
  readonly onCancel: () => void
}

/** Stays in sight below a long list. */
export function KeyBatchBar({ count, acting, onCopy, onDisable, onRemove, onCancel }: KeyBatchBarProps) {
  const { t } = useI18n()
  const isIdle = acting || count === 0
  return (
    <div className="qc-keybatch" role="toolbar" aria-label={t('批量管理')}>
      <span role="status">{t('已选 {n} 把', { n: count })}</span>
      <Button small variant="text" disabled={isIdle} onClick={onCopy}>
        {t('复制所选')}
      </Button>
      <Button small variant="text-danger" disabled={isIdle} onClick={onDisable}>
        {t('停用所选')}
      </Button>
      <Button small variant="text-danger" disabled={isIdle} onClick={onRemove}>
        {t('删除所选')}
      </Button>
      <Button small variant="text" disabled={acting} onClick={onCancel}>
        {t('取消')}
      </Button>
    </div>
  )
}
