import { Copy } from 'lucide-react'
import { createContext, useContext } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, noop } from '../../../shell/kit/ui'

interface CopiedRequest {
  /** The request whose id was copied last, for a moment. */
  readonly id: string | null
  readonly copy: (id: string) => void
}

/** Cells read it here, so that the columns stay what they are. */
export const CopiedRequestContext = createContext<CopiedRequest>({ id: null, copy: noop })

export function CopyRequestId({ id }: { readonly id: string }) {
  const { t } = useI18n()
  const copied = useContext(CopiedRequestContext)
  const name = t('复制请求 ID')
  return (
    <Button
      small
      variant="ghost"
      className="qc-anomalies-copy"
      aria-label={name}
      title={name}
      onClick={() => copied.copy(id)}
    >
      {copied.id === id ? t('已复制') : <Copy size={14} className="qc-icon" />}
    </Button>
  )
}
