import { Brain, ChevronDown } from 'lucide-react'
import { memo, useId, useLayoutEffect, useRef, useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { classes, TermHint } from '../../shell/kit/ui'
import './reasoning.css'

interface ReasoningPanelProps {
  readonly text: string
  /** The model is still thinking: its answer has not begun. */
  readonly streaming: boolean
}

/** What the model thought before it answered: open while it thinks, unless the user decides. */
export function ReasoningPanel({ text, streaming }: ReasoningPanelProps) {
  const { t } = useI18n()
  const id = useId()
  const [choice, setChoice] = useState<boolean | null>(null)
  const body = useRef<HTMLDivElement>(null)
  const isOpen = choice ?? streaming

  // biome-ignore lint/correctness/useExhaustiveDependencies: a longer text is what moves the end away
  useLayoutEffect(() => {
    if (streaming && isOpen && body.current) body.current.scrollTop = body.current.scrollHeight
  }, [text, streaming, isOpen])

  return (
    <div className="qc-think">
      <div className={classes('qc-think-head', streaming && 'is-live')}>
        <button
          type="button"
          aria-expanded={isOpen}
          aria-controls={isOpen ? id : undefined}
          onClick={() => setChoice(!isOpen)}
        >
          <Brain size={15} className="qc-icon" />
          {t(streaming ? '正在深思…' : '深思过程')}
        </button>
        <TermHint
          text={t(
            '深思型模型在给出答案前会先「打草稿」推理一遍，这里就是它的思考草稿。只供参考，正式回答在下面。',
          )}
        />
        <ChevronDown size={14} className={classes('qc-icon qc-turn', isOpen && 'is-turned')} />
      </div>
      {isOpen && (
        <div ref={body} id={id} className="qc-think-body">
          {text.split('\n').map((line, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: lines are only ever added at the end
            <Thought key={index} line={line} />
          ))}
        </div>
      )}
    </div>
  )
}

/** A line by itself, so that the browser lays out only the one that grows. */
const Thought = memo(function Thought({ line }: { line: string }) {
  return <p>{line}</p>
})
