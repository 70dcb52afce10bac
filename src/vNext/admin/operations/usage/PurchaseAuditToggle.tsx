import { ChevronDown } from 'lucide-react'
import { createContext, useContext } from 'react'
import type { AdminUsageRecord } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { noop } from '../../../shell/ui'

interface OpenAudits {
  /** Of records. */
  readonly ids: readonly string[]
  readonly toggle: (id: string) => void
}

/** Which records show their purchase audit. Cells read it here, so that the columns stay what they are. */
export const OpenAuditsContext = createContext<OpenAudits>({ ids: [], toggle: noop })

/** The line that unfolds the purchase audit under its record. */
export function PurchaseAuditToggle({ record }: { readonly record: AdminUsageRecord }) {
  const { t } = useI18n()
  const { ids, toggle } = useContext(OpenAuditsContext)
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
