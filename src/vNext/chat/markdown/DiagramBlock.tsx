import { useEffect, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useBackOnline } from '../../shell/kit/data/useBackOnline'
import { DrawingCard, PendingCard } from './DrawingCard'
import { drawDiagram } from './drawDiagram'

interface DiagramBlockProps {
  readonly code: string
  readonly generating: boolean
  readonly onZoom: (svg: string) => void
}

/** After that the source shows: what draws it may be a file that never comes. */
const LONGEST_WAIT_MS = 15_000

let lastDiagram = 0

/** A diagram, drawn once its source is complete. A source that cannot be drawn is shown as it is. */
export function DiagramBlock({ code, generating, onZoom }: DiagramBlockProps) {
  const { t } = useI18n()
  const [renderId] = useState(() => `mmd-${++lastDiagram}`)
  const [svg, setSvg] = useState<string | null>(null)
  const [isFailed, setIsFailed] = useState(false)
  const [attempt, setAttempt] = useState(0)
  useBackOnline(() => isFailed && setAttempt(attempt + 1))

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt draws
  useEffect(() => {
    if (generating) return
    let isCurrent = true
    setIsFailed(false)
    const showSource = () => isCurrent && setIsFailed(true)
    const wait = setTimeout(showSource, LONGEST_WAIT_MS)
    drawDiagram(renderId, code).then(drawing => {
      clearTimeout(wait)
      if (!isCurrent) return
      setSvg(drawing)
      setIsFailed(false)
    }, showSource)
    return () => {
      isCurrent = false
      clearTimeout(wait)
    }
  }, [code, generating, renderId, attempt])

  if (isFailed) {
    return (
      <div className="qc-code">
        <pre>
          <code>{code}</code>
        </pre>
      </div>
    )
  }
  if (svg) return <DrawingCard source={code} svg={svg} onZoom={onZoom} />
  return <PendingCard>{t('图表绘制中…')}</PendingCard>
}
