import { X } from 'lucide-react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { IconButton } from '../../shell/kit/ui'
import { followDrawnLink } from './addresses'
import { FullPage } from './FullPage'

interface DiagramZoomOverlayProps {
  readonly svg: string
  readonly onClose: () => void
}

export function DiagramZoomOverlay({ svg, onClose }: DiagramZoomOverlayProps) {
  const { t } = useI18n()
  return (
    <FullPage className="md-zoom" label={t('放大查看图表')} onClose={onClose} closesOnBackdrop>
      <IconButton className="md-zoom-close" label={t('关闭')} onClick={onClose}>
        <X size={20} className="qc-icon" />
      </IconButton>
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only its links are pressed */}
      <div
        ref={showMiddle}
        className="md-zoom-stage"
        onClick={followDrawnLink}
        // biome-ignore lint/security/noDangerouslySetInnerHtml: the same markup as on the card
        dangerouslySetInnerHTML={{ __html: svg }}
      />
    </FullPage>
  )
}

/** A tall drawing stands in the middle of its stage; a phone would begin at the empty side. */
function showMiddle(stage: HTMLElement | null): void {
  const { width = 0, height = 0 } = stage?.querySelector('svg')?.viewBox.baseVal ?? {}
  if (stage && width < height) stage.scrollLeft = (stage.scrollWidth - stage.clientWidth) / 2
}
