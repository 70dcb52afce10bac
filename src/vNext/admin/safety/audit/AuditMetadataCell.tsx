import { ChevronRight } from 'lucide-react'
import { useContext } from 'react'
import type { AuditEntry } from '../../../core/api/types'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { CopyButton } from '../../../shell/kit/ui'
import { OpenRowsContext } from '../../shared/openRows'
import './auditMetadata.css'
import { summarizeAuditMetadata } from './auditSummary'
import { jsonParts } from './jsonParts'

/** What an action was about in short, and all of it when asked for. */
export function AuditMetadataCell({ entry: { id, metadata } }: { readonly entry: AuditEntry }) {
  const { t } = useI18n()
  const { ids, toggle } = useContext(OpenRowsContext)
  const isOpen = ids.includes(id)
  return (
    <div className="qc-audits-details">
      <p>{summarizeAuditMetadata(metadata)}</p>
      <button type="button" aria-expanded={isOpen} onClick={() => toggle(id)}>
        <ChevronRight size={12} className="qc-icon" />
        {t('完整详情')}
      </button>
      {isOpen && <WholeMetadata json={JSON.stringify(metadata, null, 2)} />}
    </div>
  )
}

function WholeMetadata({ json }: { readonly json: string }) {
  return (
    <div className="qc-audits-json">
      <CopyButton small variant="ghost" text={json} failed="复制失败，请手动选中复制" />
      <pre>
        {jsonParts(json).map(({ at, kind, text }) => (
          <span key={at} className={kind === 'rest' ? undefined : `is-${kind}`}>
            {text}
          </span>
        ))}
      </pre>
    </div>
  )
}
