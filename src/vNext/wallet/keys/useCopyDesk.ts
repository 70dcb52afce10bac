import { useCallback, useMemo, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { copyToClipboard } from '../../shell/kit/device/clipboard'
import { useToast } from '../../shell/kit/ui'

export interface CopyDesk {
  /** What was copied last: a name that the caller gave. */
  readonly copiedField: string | null
  /** Copies, and tells how it went. `done` is what the toast then says, translated. */
  readonly copy: (text: string, field: string, done?: string) => Promise<boolean>
  readonly forget: () => void
}

/** For places where several things can be copied and one of them bears the tick. */
export function useCopyDesk(): CopyDesk {
  const { t } = useI18n()
  const toast = useToast()
  const [copiedField, setCopiedField] = useState<string | null>(null)

  const copy = useCallback<CopyDesk['copy']>(
    async (text, field, done) => {
      const isCopied = await copyToClipboard(text)
      if (isCopied) setCopiedField(field)
      toast(isCopied ? (done ?? t('已复制到剪贴板')) : t('复制失败，请手动选中复制'))
      return isCopied
    },
    [t, toast],
  )
  const forget = useCallback(() => setCopiedField(null), [])
  return useMemo(() => ({ copiedField, copy, forget }), [copiedField, copy, forget])
}
