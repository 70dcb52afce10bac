import { ChevronDown } from 'lucide-react'
import type { BillingAudit } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { formatMoney } from '../../../shell/kit/format'
import { auditEvidence, labelled, purchaseLines } from './purchaseAudit'
import './purchaseAudit.css'
import { USAGE_AUDIT_WARNINGS } from './usageTexts'

/** What the platform paid its supplier for a request, as far as that is known, with the evidence. */
export function PurchaseAuditDetails({ audit }: { readonly audit: BillingAudit }) {
  const { t } = useI18n()
  const { estimatedMicrounits: estimate } = audit.cost
  return (
    <div className="qc-audit">
      <div>
        <p>
          {labelled('采购成本估算', estimate == null ? null : formatMoney(estimate))}
          {t('。')}
          <span>{t('仅按配置价估算，不能当作实际扣费或利润。')}</span>
        </p>
        {purchaseLines(audit).map(line => (
          <p key={line}>{line}</p>
        ))}
      </div>
      <div>
        {audit.warnings.length > 0 && (
          <ul>
            {audit.warnings.map(code => (
              <li key={code}>{t(USAGE_AUDIT_WARNINGS[code] ?? code)}</li>
            ))}
          </ul>
        )}
        <details>
          <summary>
            {t('原始用量与请求证据（已脱敏）')}
            <ChevronDown size={14} className="qc-icon" />
          </summary>
          <pre>{auditEvidence(audit)}</pre>
        </details>
      </div>
    </div>
  )
}
