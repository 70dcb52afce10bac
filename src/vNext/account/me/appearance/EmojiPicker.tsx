import { useState } from 'react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { Button, Form, TextInput } from '../../../shell/kit/ui'
import { useRevealed } from '../../../shell/kit/ui/useRevealed'

const EMOJI_AVATAR_CHOICES = [
  ...['😀', '😄', '😊', '😎', '🤖', '🐱', '🐼', '🦊'],
  ...['🐯', '🌸', '🌙', '⭐', '🔥', '🍀', '🐳', '🦉'],
]

export function EmojiPicker({ onPick }: { readonly onPick: (emoji: string) => void }) {
  const { t } = useI18n()
  const [draft, setDraft] = useState('')
  const isBlank = draft.trim() === ''
  // On a phone it opens below the sheet's edge.
  const picker = useRevealed<HTMLDivElement>()
  return (
    <div ref={picker} className="qc-emoji-picker">
      <div>
        {EMOJI_AVATAR_CHOICES.map(emoji => (
          <button
            key={emoji}
            type="button"
            aria-label={t('使用 {emoji}', { emoji })}
            onClick={() => onPick(emoji)}
          >
            {emoji}
          </button>
        ))}
      </div>
      <Form onSubmit={() => !isBlank && onPick(draft)}>
        <TextInput
          aria-label={t('自定义表情')}
          placeholder={t('或输入任意表情')}
          value={draft}
          onChange={setDraft}
        />
        <Button type="submit" disabled={isBlank}>
          {t('使用')}
        </Button>
      </Form>
    </div>
  )
}
