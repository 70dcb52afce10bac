import { Star } from 'lucide-react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import type { ReplyChoice } from '../../../roleplay/replyChoices'
import { useComposer, useComposerState } from '../../composer/composerContext'
import { useChat } from '../../state/chatState'
import { useDice } from './useDice'
import { useStory } from './useStory'
import { useWaysOn } from './waysOn'

interface StoryChoicesProps {
  /** After the messages, or above the input bar, where there is one line for them. */
  readonly form: 'flow' | 'dock'
}

/** The ways on that the last answer offers. */
export function StoryChoices({ form }: StoryChoicesProps) {
  const { t } = useI18n()
  const { choices, quickReplies } = useWaysOn()
  const isBusy = useIsBusy()
  const replies = quickReplies.map(reply => <QuickReply key={reply} reply={reply} disabled={isBusy} />)
  if (choices.length === 0) {
    if (form === 'dock' || replies.length === 0) return null
    return (
      // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a frame of its own
      <div className="story-own" role="group" aria-label={t('快捷回应')}>
        {replies}
      </div>
    )
  }

  const options = choices.map(choice => (
    <ChoiceChip key={choice.value} choice={choice} form={form} disabled={isBusy} />
  ))
  const own = (
    <>
      {!choices.some(({ custom }) => custom) && <OwnWordsChip disabled={isBusy} />}
      <DiceChip form={form} disabled={isBusy} />
    </>
  )
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset brings a frame of its own
    <div className={form === 'flow' ? 'story-choices' : 'story-dock'} role="group" aria-label={t('剧情选项')}>
      {options}
      {form === 'flow' ? (
        <div className="story-own">
          {replies}
          {own}
        </div>
      ) : (
        own
      )}
    </div>
  )
}

function useIsBusy(): boolean {
  const isSending = useComposerState(state => state.handingOver)
  const isAnswering = useChat(state => state.phase !== 'idle' || state.compacting)
  return isSending || isAnswering
}

interface ChoiceChipProps extends StoryChoicesProps {
  readonly choice: ReplyChoice
  readonly disabled: boolean
}

function ChoiceChip({ choice, form, disabled }: ChoiceChipProps) {
  const { t } = useI18n()
  const composer = useComposer()
  const { value, label, text, full, action, custom } = choice
  const press = () => {
    if (!custom) composer.setDraft(action)
    composer.focus()
  }
  const isFlow = form === 'flow'
  return (
    <button
      type="button"
      className={isFlow ? 'story-choice' : 'qc-choice'}
      title={full}
      aria-label={custom ? undefined : t('选项 {n}：{title}', { n: value, title: label })}
      disabled={disabled}
      onClick={press}
    >
      <b>{value}</b>
      {isFlow ? text : label}
    </button>
  )
}

function OwnWordsChip({ disabled }: { readonly disabled: boolean }) {
  const { t } = useI18n()
  const composer = useComposer()
  return (
    <button
      type="button"
      className="qc-choice"
      aria-label={t('自己说：不选选项，直接输入你想做的')}
      disabled={disabled}
      onClick={() => composer.focus()}
    >
      <i>✍︎</i>
      {t('自己说')}
    </button>
  )
}

function DiceChip({ form, disabled }: StoryChoicesProps & { readonly disabled: boolean }) {
  const { t } = useI18n()
  const { stage } = useStory()
  const roll = useDice()
  if (stage !== 'script') return null
  return (
    <button
      type="button"
      className="qc-choice"
      aria-label={t('掷骰，由天意定')}
      disabled={disabled}
      onClick={roll}
    >
      <i>✦</i>
      {t(form === 'flow' ? '掷骰' : '掷骰，由天意定')}
    </button>
  )
}

function QuickReply({ reply, disabled }: { readonly reply: string; readonly disabled: boolean }) {
  const { t } = useI18n()
  const composer = useComposer()
  const word = t(reply)
  return (
    <button
      type="button"
      className="qc-choice"
      aria-label={t('直接发送「{word}」', { word })}
      disabled={disabled}
      onClick={() => void composer.submit(reply)}
    >
      <Star size={14} className="qc-icon" />
      {word}
    </button>
  )
}
