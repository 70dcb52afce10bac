/*
 * Sells the spoken version of a character's reply and hands out its sound. A request first looks
 * for a clip already bought, then finds the reply, prices its speakable text, checks the balance,
 * and only then records the clip and charges the wallet. The clips in ttsByMessage are the shared
 * state that makes a second request free.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { ChatMessage, Conversation, TtsAudio } from '../../../core/api/types'
import { dataUrlToBlob } from '../../engine/blobs'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { randomUuid } from '../../engine/ids'
import { DEMO_VOICE_CLIP } from '../../media/tone'
import { changeWallet } from '../../shared/money'
import type { DemoState } from '../../state/types'
import { messageText } from '../talks/messageText'
import { assertRoleplayAttested } from './records'

export const VOICES = ['alex', 'anna', 'benjamin'] as const

/** What a character does, between asterisks, is not read out. */
const ACTION = /\*[^*\r\n]{0,200}\*/g

/**
 * An action becomes a blank, not nothing, so the words around it stay apart. "*笑* 你好" gives "你好",
 * and a reply that is all action gives an empty string.
 */
const speakableText = ({ content }: ChatMessage) =>
  messageText(content).replace(ACTION, ' ').replace(/\s+/g, ' ').trim()

/**
 * Messages are kept by conversation, so each is searched and the hit is returned with its
 * conversation. An unknown id leaves found undefined, which fails the role test too, so it gets
 * the same refusal as a user's message.
 */
function findReply({ conversations, messages }: DemoState, messageId: string) {
  const found = conversations.flatMap((conversation): [Conversation, ChatMessage][] => {
    const message = messages.get(conversation.id)?.find(({ id }) => id === messageId)
    return message ? [[conversation, message]] : []
  })[0]
  if (found?.[1].role !== 'assistant') throw notFoundError('消息')
  return found
}

/** Reads a character's reply aloud; a reply is paid for once. */
export function createVoiceOperations(context: DemoContext) {
  const { state, write } = context
  const { roleplay } = state

  return {
    tts: messageId =>
      write(() => {
        assertRoleplayAttested(state)
        // Comes before the price and balance checks, so a replay works with an empty wallet. Only
        // the returned copy says cached; the stored clip keeps false.
        const known = roleplay.ttsByMessage.get(messageId)
        if (known) return { audio: { ...known, cached: true }, wallet: state.wallet }

        const [conversation, reply] = findReply(state, messageId)
        if (conversation.kind !== 'roleplay') {
          throw refusal(400, 'ROLEPLAY_TTS_ONLY', '只有角色会话的回复可以点播语音')
        }
        const charCount = Array.from(speakableText(reply)).length
        if (charCount === 0) throw refusal(422, 'ROLEPLAY_TTS_EMPTY', '这条回复没有可朗读的台词')
        // Fractions round up: at 1,500 microunits per thousand, one character costs 2, not 1.5.
        const costMicrounits = Math.ceil((roleplay.settings.ttsPricePerKcharMicrounits * charCount) / 1000)
        if (state.wallet.availableMicrounits < costMicrounits) {
          throw refusal(402, 'INSUFFICIENT_BALANCE', '余额不足以支付本次语音')
        }

        const audio: TtsAudio = {
          id: randomUuid(),
          url: DEMO_VOICE_CLIP,
          mime: 'audio/wav',
          charCount,
          costMicrounits,
          cached: false,
        }
        // The refusals above all come before this point, so a refused request leaves neither clip
        // nor charge.
        roleplay.ttsByMessage.set(messageId, audio)
        const wallet = changeWallet(context, {
          availableMicrounits: -costMicrounits,
          lifetimeSpentMicrounits: costMicrounits,
        })
        return { audio, wallet }
      }),

    ttsContent: async () => dataUrlToBlob(DEMO_VOICE_CLIP),
  } satisfies Partial<QichuanApi['roleplay']>
}
