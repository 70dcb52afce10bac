import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { Button } from '../../../../shell/ui'

interface SelectionBarProps {
  readonly count: number
  readonly busy: boolean
  readonly onPublish: () => void
  readonly onHide: () => void
  readonly onDelete: () => void
  readonly onClear: () => void
}

/** Floats at the foot of the page, wherever the list is scrolled: no row moves when it comes. */
export function SelectionBar({ count, busy, onPublish, onHide, onDelete, onClear }: SelectionBarProps) {
  const { t } = useI18n()
  return (
    <div className="qc-rp-selected" role="toolbar" aria-label={t('批量操作')}>
      <b>{t('已选 {n} 项', { n: count })}</b>
      <Button small disabled={busy} onClick={onPublish}>
        {t('批量上架')}
      </Button>
      <Button small disabled={busy} onClick={onHide}>
        {t('批量下架')}
      </Button>
      <Button small disabled={busy} variant="text-danger" onClick={onDelete}>
        {t('批量删除')}
      </Button>
      <Button small disabled={busy} variant="text" onClick={onClear}>
        {t('取消选择')}
      </Button>
    </div>
  )
}
