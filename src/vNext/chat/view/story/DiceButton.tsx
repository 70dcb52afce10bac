import { Dice5 } from 'lucide-react'
import { useI18n } from '../../../core/i18n/LanguageProvider'
import { classes, IconButton } from '../../../shell/kit/ui'
import { useComposerState } from '../../composer/composerContext'
import { isChatClosed } from '../../rules/conversationRules'
import { useChatPageState } from '../../state/chatPage'
import { useChat } from '../../state/chatState'
import { useDice } from './useDice'

/** In the input bar of the tavern. */
export function DiceButton() {
  const { t } = useI18n()
  const roll = useDice()
  const face = useChatPageState(state => state.diceFace)
  const isBusy = useChat(state => isChatClosed(state) || state.phase !== 'idle')
  const isSending = useComposerState(state => state.handingOver)
  return (
    <IconButton
      label={t('掷骰')}
      title={t('掷骰，由天意定')}
      className={classes('tav-dice', face !== null && 'is-rolling')}
      disabled={isBusy || isSending}
      onClick={roll}
    >
      {face === null ? <Dice5 size={20} className="qc-icon" /> : <b aria-hidden="true">{face}</b>}
      <span className="qc-sr" aria-live="polite">
        {face}
      </span>
    </IconButton>
  )
}
