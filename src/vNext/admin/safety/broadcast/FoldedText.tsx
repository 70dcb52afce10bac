import { useId, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { useKept } from '../../../shell/kit/data/useKept'
import { Button, classes } from '../../../shell/kit/ui'
import './foldedText.css'

interface FoldedTextProps {
  /** Under which the page remembers that it was unfolded. */
  readonly name: string
  readonly text: string
}

/** The first lines of a long text, and the rest for whoever asks. */
export function FoldedText({ name, text }: FoldedTextProps) {
  const { t } = useI18n()
  const id = useId()
  const [isUnfolded, setIsUnfolded] = useKept(name, false)
  const { ref, isCut } = useIsCut<HTMLParagraphElement>()
  return (
    <>
      <p ref={ref} id={id} className={classes(!isUnfolded && 'qc-text-folded')}>
        {text}
      </p>
      {(isCut || isUnfolded) && (
        <Button
          variant="text"
          small
          className="qc-text-fold"
          aria-expanded={isUnfolded}
          aria-controls={id}
          onClick={() => setIsUnfolded(!isUnfolded)}
        >
          {t(isUnfolded ? '收起' : '展开全文')}
        </Button>
      )}
    </>
  )
}

/** Whether the element hides some of its lines, at any width. */
function useIsCut<Measured extends HTMLElement>() {
  const ref = useRef<Measured>(null)
  const [isCut, setIsCut] = useState(false)
  useLayoutEffect(() => {
    const element = ref.current
    if (!element) return
    const measure = () => setIsCut(element.scrollHeight > element.clientHeight + 1)
    measure()
    if (typeof ResizeObserver !== 'function') return
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return { ref, isCut }
}
