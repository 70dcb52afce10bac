import { Eye, X } from 'lucide-react'
import { isNativeApp } from '../../core/device/platform'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { previewText } from '../../core/i18n/preview'
import { IconButton } from '../../shell/ui'
import { FullPage } from './FullPage'

interface HtmlPreviewOverlayProps {
  readonly code: string
  readonly onClose: () => void
}

export function HtmlPreviewOverlay({ code, onClose }: HtmlPreviewOverlayProps) {
  const { t } = useI18n()
  return (
    <FullPage className="md-preview" label={previewText('previewTitle')} onClose={onClose}>
      <header>
        <Eye size={18} className="qc-icon" />
        <h2>{previewText('previewTitle')}</h2>
        <IconButton label={t('关闭')} onClick={onClose}>
          <X size={20} className="qc-icon" />
        </IconButton>
      </header>
      <iframe title="preview" sandbox="allow-scripts" srcDoc={isNativeApp() ? withoutBridge(code) : code} />
    </FullPage>
  )
}

/** A phone's web view may offer the shell's bridge to every frame; the page of a stranger must not find it. */
function withoutBridge(code: string): string {
  const removal =
    "<script>for (const name of ['webkit','androidBridge','Capacitor'])" +
    'Object.defineProperty(window,name,{value:undefined})</script>'
  return code.replace(/^\s*(?:<!doctype[^>]*>)?/i, start => start + removal)
}
