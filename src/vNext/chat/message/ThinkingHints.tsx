import { useState } from 'react'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { useNow } from '../../shell/kit/data/useNow'
import { pickRandom } from '../rules/conversationRules'
import './placeholders.css'
import { LONG_THINKING_PHRASES, SLOW_REPLY_HINTS, THINKING_PHRASES, WRITING_PHRASES } from './thinkingPhrases'

/** Each pool speaks from its second on. */
const STAGES = [
  { from: 50, phrases: SLOW_REPLY_HINTS },
  { from: 25, phrases: WRITING_PHRASES },
  { from: 10, phrases: LONG_THINKING_PHRASES },
  { from: 3, phrases: THINKING_PHRASES },
] as const

const drawPhrases = () => STAGES.map(({ from, phrases }) => ({ from, phrase: pickRandom(phrases) }))

interface ThinkingHintsProps {
  /** In milliseconds since the epoch. */
  readonly startedAt: number
}

/** Stands in for an answer that has not begun. */
export function ThinkingHints({ startedAt }: ThinkingHintsProps) {
  const { t } = useI18n()
  const now = useNow(1000)
  // Drawn once for each wait: the phrase must not flicker within a stage.
  const [draw, setDraw] = useState(() => ({ startedAt, phrases: drawPhrases() }))
  if (draw.startedAt !== startedAt) setDraw({ startedAt, phrases: drawPhrases() })

  const elapsed = Math.max(0, (now - startedAt) / 1000)
  const phrase = draw.phrases.find(({ from }) => elapsed >= from)?.phrase
  return (
    <div className="qc-thinking" role="status">
      <span className="qc-dots" role="img" aria-label={t('正在思考')}>
        <i />
        <i />
        <i />
      </span>
      {phrase && <span>{t(phrase)}</span>}
    </div>
  )
}
