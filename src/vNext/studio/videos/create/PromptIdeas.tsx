import { RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { IMAGE_TO_VIDEO_IDEAS, ideasOfBatch, TEXT_TO_VIDEO_IDEAS } from './videoIdeas'

interface PromptIdeasProps {
  readonly prompt: string
  readonly isImageToVideo: boolean
  readonly disabled: boolean
  readonly onPick: (idea: string) => void
}

/** Sentences to start from; out of the way as soon as the user writes something of their own. */
export function PromptIdeas({ prompt, isImageToVideo, disabled, onPick }: PromptIdeasProps) {
  const { t } = useI18n()
  const [batch, setBatch] = useState(0)
  const isIdea = [...TEXT_TO_VIDEO_IDEAS, ...IMAGE_TO_VIDEO_IDEAS].some(idea => t(idea) === prompt)
  if (prompt !== '' && !isIdea) return null
  const ideas = isImageToVideo ? IMAGE_TO_VIDEO_IDEAS : TEXT_TO_VIDEO_IDEAS
  return (
    <section className="qc-vid-ideas" aria-label={t('灵感示例')}>
      <header>
        <span>{t('试一试')}</span>
        <button
          type="button"
          className="qc-more"
          disabled={disabled}
          onClick={() => setBatch(count => count + 1)}
        >
          <RefreshCw size={13} className="qc-icon" />
          {t('换一批')}
        </button>
      </header>
      {ideasOfBatch(ideas, batch).map(idea => {
        const text = t(idea)
        return (
          <button
            key={idea}
            type="button"
            aria-pressed={text === prompt}
            className={text === prompt ? 'is-active' : undefined}
            disabled={disabled}
            onClick={() => onPick(text)}
          >
            {text}
          </button>
        )
      })}
    </section>
  )
}
