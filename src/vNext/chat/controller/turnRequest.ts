import type { AttachmentFile, ChatItem, ConversationInput, OutgoingImage } from '../../core/api/types'
import { cutText } from '../../core/cutText'
import { wasAnswered } from '../../core/errors'
import { isTeenMode } from '../../core/flags/teenMode'
import { translate } from '../../core/i18n/translate'
import { createIdempotentAction, makeIdempotencyKey } from '../../core/idempotency'
import { imageEditFlags } from '../../shell/kit/models'
import { findModel } from '../rules/activeModel'
import type { Turn } from '../rules/askedTurns'
import { toFileDescriptors } from '../rules/conversationRules'
import { presetText } from '../rules/presetText'
import type { RetryTarget, WebSearchMode } from '../state/chatState'
import type { ChatCore } from './chatCore'
import { type ChatFacts, sendGroupId } from './chatFacts'
import { askedIn } from './showTalk'

const TITLE_LENGTH = 20

type QuestionChange = Turn['questionChange']

interface Question {
  readonly content: string
  readonly images?: readonly OutgoingImage[]
  readonly files?: readonly AttachmentFile[]
  readonly webSearch: WebSearchMode
  readonly regenerateOf?: string
  readonly retryOf?: string
  /** What the composer kept of a failed question. */
  readonly retry?: RetryTarget
  /** As the page will show it. */
  readonly item?: ChatItem | null
}

/** Everything a turn is made of, taken from what is chosen at this moment. */
export function createTurn(core: ChatCore, question: Question): Turn {
  const facts = core.facts()
  return {
    key: makeIdempotencyKey('chat'),
    request: requestOf(core, question),
    creation: facts.conversation
      ? null
      : (lostCreation(core) ?? {
          action: createIdempotentAction('conv'),
          input: conversationInput(facts, question),
        }),
    isLive: facts.tuning.streamEnabled ?? true,
    question: question.item ?? null,
    questionChange: questionChange(facts, question),
  }
}

/** What the user has asked, of whom and with what; in which tone and at what time does not make it another question. */
export function wordsOf({ request }: Pick<Turn, 'request'>): string {
  const { tzOffset, temperature, topP, contextLimit, reasoningEffort, files, ...words } = request
  // The source file of a document may be uploaded later.
  return JSON.stringify({ ...words, files: files?.map(({ docFileId, ...file }) => file) })
}

/** The conversation that the last question of this new chat may have made, although no answer came. */
function lostCreation({ userId }: ChatCore): Turn['creation'] {
  const last = askedIn(userId, null).findLast(({ failure }) => failure !== null)
  return last?.failure && !wasAnswered(last.failure) ? last.creation : null
}

/** Asks a stored question again after its text was changed: another request, and so under another key. */
export function withChangedQuestion(turn: Turn, messageId: string, content: string): Turn {
  // The attachments are stored with the question; a retry that names none keeps them all.
  const { images, files, retryImageIndexes, retryFileIndexes, retryExpectedRequestId, ...request } =
    turn.request
  return {
    ...turn,
    key: makeIdempotencyKey('chat'),
    request: { ...request, content, retryOfMessageId: messageId },
    questionChange: { content },
  }
}

function requestOf(core: ChatCore, question: Question): Turn['request'] {
  const facts = core.facts()
  const { content, images, files, webSearch, regenerateOf, retryOf, retry } = question
  const { models, modelGroups, activeModelId } = facts
  const { temperature, topP, contextLimit, reasoningEffort } = facts.tuning
  const group = sendGroupId(facts)
  return {
    model: activeModelId,
    content,
    ...(regenerateOf && { regenerateOfMessageId: regenerateOf }),
    ...(retryOf && { retryOfMessageId: retryOf }),
    // An empty list says that nothing was kept; without a list the backend keeps everything.
    ...(retry && {
      retryImageIndexes: [...retry.imageIndexes],
      retryFileIndexes: [...retry.fileIndexes],
      retryExpectedRequestId: retry.expectedRequestId,
    }),
    ...(isTeenMode(core.userId) && { memoryOff: true }),
    ...(group && { group }),
    ...imageEditFlags(findModel({ models, groups: modelGroups?.items ?? null }, activeModelId)),
    ...(images?.length && { images: images.map(({ dataUrl }) => ({ dataUrl })) }),
    ...(files?.length && { files: [...files] }),
    ...(webSearch !== 'off' && { webSearch: webSearch === 'on' ? true : webSearch }),
    tzOffset: -new Date(core.clock.now()).getTimezoneOffset(),
    ...(temperature !== null && { temperature }),
    ...(topP !== null && { topP }),
    ...(contextLimit !== null && { contextLimit }),
    ...(reasoningEffort !== null && reasoningEffort !== 'default' && { reasoningEffort }),
  }
}

function conversationInput(
  { activeModelId, activeScene }: ChatFacts,
  { content, images, files }: Question,
): ConversationInput {
  if (activeScene)
    return {
      model: activeModelId,
      title: presetText(activeScene, activeScene.name),
      presetId: activeScene.id,
    }
  const fallback = files?.[0]?.name ?? translate(images?.length ? '图片消息' : '新对话')
  return { model: activeModelId, title: cutText(content || fallback, TITLE_LENGTH) }
}

function questionChange(facts: ChatFacts, question: Question): QuestionChange {
  const { content, images = [], retryOf, retry } = question
  if (!retryOf) return {}
  const failed = facts.items.find(({ serverId }) => serverId === retryOf)
  const files = toFileDescriptors(question.files) ?? []
  if (!retry)
    return { content, ...(images.length && { images: [...images] }), ...(files.length && { files }) }
  return {
    content,
    images: [...keptOf(failed?.images, retry.imageIndexes), ...images],
    files: [...keptOf(failed?.files, retry.fileIndexes), ...files],
  }
}

const keptOf = <T>(list: readonly T[] | undefined, positions: readonly number[]): T[] =>
  positions.flatMap(position => list?.slice(position, position + 1) ?? [])
