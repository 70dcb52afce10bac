import { ChevronDown } from 'lucide-react'
import { useContext } from 'react'
import type { AdminUsageRecord } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { OpenRowsContext } from '../../shared/openRows'

/** The line that unfolds the purchase audit under its record. */
export function PurchaseAuditToggle({ record }: { readonly record: AdminUsageRecord }) {
  const { t } = useI18n()
  const { ids, toggle } = useContext(OpenRowsContext)
  const { id, billingAudit: audit } = record
  if (!audit) return <span className="qc-muted">{t('历史采购证据未记录')}</span>
  const count = audit.warnings.length
  return (
    <button
      type="button"
      className="qc-audit-toggle"
      aria-expanded={ids.includes(id)}
      onClick={() => toggle(id)}
    >
      <span>
        {t('采购实付未知 · 查看证据')}
        {count > 0 && t('（{note}）', { note: t('{n}项提醒', { n: count }) })}
      </span>
      <ChevronDown size={14} className="qc-icon" />
    </button>
  )
}
