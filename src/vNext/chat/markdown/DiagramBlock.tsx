import { useEffect, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { DrawingCard, PendingCard } from './DrawingCard'
import { drawDiagram } from './drawDiagram'

interface DiagramBlockProps {
  readonly code: string
  readonly generating: boolean
  readonly onZoom: (svg: string) => void
}

let lastDiagram = 0

/** A diagram, drawn once its source is complete. A source that cannot be drawn is shown as it is. */
export function DiagramBlock({ code, generating, onZoom }: DiagramBlockProps) {
  const { t } = useI18n()
  const [renderId] = useState(() => `mmd-${++lastDiagram}`)
  const [svg, setSvg] = useState<string | null>(null)
  const [isFailed, setIsFailed] = useState(false)

  useEffect(() => {
    if (generating) return
    let isCurrent = true
    setIsFailed(false)
    drawDiagram(renderId, code).then(
      drawing => isCurrent && setSvg(drawing),
      () => isCurrent && setIsFailed(true),
    )
    return () => {
      isCurrent = false
    }
  }, [code, generating, renderId])

  if (isFailed) {
    return (
      <div className="qc-code">
        <pre>
          <code>{code}</code>
        </pre>
      </div>
    )
  }
  if (svg) return <DrawingCard svg={svg} onZoom={onZoom} />
  return <PendingCard>{t('图表绘制中…')}</PendingCard>
}
