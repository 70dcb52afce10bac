import { Copy } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { copyToClipboard } from '../../shell/kit/device/clipboard'
import { Button, useToast } from '../../shell/kit/ui'

interface CopyPromptButtonProps {
  readonly prompt: string
  readonly disabled?: boolean
}

/** Copies a description, to be changed a little and used again. */
export function CopyPromptButton({ prompt, disabled }: CopyPromptButtonProps) {
  const { t } = useI18n()
  const toast = useToast()
  const copy = async () => {
    const isCopied = await copyToClipboard(prompt)
    toast(t(isCopied ? '描述已复制，去改两个词再来一张' : '复制失败，请长按选择复制'))
  }
  return (
    <Button small variant="ghost" title={t('复制描述')} disabled={disabled} onClick={copy}>
      <Copy size={15} className="qc-icon" />
      <span>{t('复制描述')}</span>
    </Button>
  )
}
