import { Eye, X } from 'lucide-react'
import { useRef } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { previewText } from '../../core/i18n/preview'
import { IconButton } from '../../shell/kit/ui'
import { FullPage } from './FullPage'

interface HtmlPreviewOverlayProps {
  readonly code: string
  readonly onClose: () => void
}

export function HtmlPreviewOverlay({ code, onClose }: HtmlPreviewOverlayProps) {
  const { t } = useI18n()
  // Whatever the frame loads later, by a link in the page, is no business of this code.
  const isHandedOver = useRef(false)
  const handOver = (frame: HTMLIFrameElement) => {
    if (isHandedOver.current) return
    isHandedOver.current = true
    // The frame is sandboxed, so that it has no origin to name.
    frame.contentWindow?.postMessage(code, '*')
  }
  return (
    <FullPage className="md-preview" label={previewText('previewTitle')} onClose={onClose}>
      <header>
        <Eye size={18} className="qc-icon" />
        <h2>{previewText('previewTitle')}</h2>
        <IconButton label={t('关闭')} onClick={onClose}>
          <X size={20} className="qc-icon" />
        </IconButton>
      </header>
      {/* A page of the server's, since a page made here would inherit the application's own policy. */}
      <iframe
        title="preview"
        sandbox="allow-scripts"
        src="preview.html"
        onLoad={event => handOver(event.currentTarget)}
      />
    </FullPage>
  )
}
