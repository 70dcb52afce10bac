/*
 * Draws the loaded messages from a given index on, together with what hangs on the last of them:
 * story choices, the state board, a chart and the offer to ask again. One pass over the items
 * pairs each answer with its question and numbers it, then hands the result to MessageRow. The
 * parent is told through onShown when the rows enter and leave the page, and through onWaysOn when
 * choices appear below them. It also owns the set of answered questions, which this list only adds
 * to.
 */
import { useLayoutEffect, useMemo } from 'react'
import { createPortal } from 'react-dom'
import type { ChatItem, Model } from '../../core/api/types'
import { useI18n } from '../../core/i18n/LanguageProvider'
import { DivinationSnapshot } from '../../roleplay/DivinationSnapshot'
import { TavernStageBackdrop } from '../../roleplay/TavernStageBackdrop'
import { formatDateTime } from '../../shell/kit/format'
import { Button } from '../../shell/kit/ui'
import { useChatPageState } from '../state/chatPage'
import { type ChatState, useChat, useChatActions } from '../state/chatState'
import { MessageRow } from './MessageRow'
import { StateBoard } from './story/StateBoard'
import { StoryChoices } from './story/StoryChoices'
import { useStory } from './story/useStory'
import { useWaysOn } from './story/waysOn'
import type { ChosenToolbar } from './useMessageTools'

interface MessageListProps {
  /** The index of the first message to draw. */
  readonly from: number
  readonly locatedId: string | null
  readonly toolbar: ChosenToolbar | null
  /** The questions that were ever seen answered; added to here. */
  readonly answered: Set<string>
  /** Told before they are painted that the messages stand in the page, and when they are gone. */
  readonly onShown: (isShown: boolean) => void
  /** Told when ways on follow the last answer. */
  readonly onWaysOn: () => void
}

export function MessageList({ from, locatedId, toolbar, answered, onShown, onWaysOn }: MessageListProps) {
  // A layout effect runs after the rows are in the DOM and before the browser paints, so the
  // parent can set the scroll position without a visible jump. Its cleanup reports the rows gone
  // on unmount.
  useLayoutEffect(() => {
    onShown(true)
    return () => onShown(false)
  }, [onShown])
  const items = useChat(state => state.items)
  const models = useModels()
  const { isRoleplay, stage, card, persona, chart } = useStory()
  // MessageRow is memoized and compares props by identity. A fresh object here would redraw every
  // row on each render of the list, for instance with every piece of an arriving answer.
  const story = useMemo(() => ({ isRoleplay, stage, card, persona }), [isRoleplay, stage, card, persona])
  const { choices, quickReplies } = useWaysOn()
  // Quick replies do not count here, while hasWaysOn below counts both. With no choices and two
  // quick replies, the last row keeps its own options and the parent is still told to follow the
  // end.
  const hasChoiceChips = stage !== 'chat' && choices.length > 0
  const hasWaysOn = stage !== 'chat' && choices.length + quickReplies.length > 0
  // Waits one frame before telling the parent, and cancels if the ways on vanish first. The
  // dependency is a boolean, so going from two choices to three does not call again.
  useLayoutEffect(() => {
    if (!hasWaysOn) return
    const frame = requestAnimationFrame(onWaysOn)
    return () => cancelAnimationFrame(frame)
  }, [hasWaysOn, onWaysOn])

  // An ordinal counts from the first answer of the conversation, so it can be given only when the
  // loaded items reach back that far; otherwise the rows get null.
  const isFromStart = useChat(hasWholeTalk)
  // These two carry over from item to item, so the map must run in order. For question, answer,
  // question, answer, the last item gets the second question and ordinal 1. Two answers in a row
  // share one question, and an answer before any question gets null.
  let question: ChatItem | null = null
  let answers = 0
  const rows = items.map((item, index) => {
    if (item.role === 'user') question = item
    else answers += 1
    // Skipped only after the counting above. Leaving earlier, or slicing the items first, would
    // number the first drawn answer 0 and could separate it from a question that is not drawn.
    if (index < from) return null
    const chosen = toolbar?.id === item.id ? toolbar : null
    return (
      <MessageRow
        key={item.id}
        item={item}
        question={item.role === 'assistant' ? question : null}
        ordinal={isFromStart ? answers - 1 : null}
        model={models.get(item.model ?? '')}
        isLocated={item.id === locatedId}
        isToolbarOpen={chosen?.isOpen ?? false}
        offersTools={!chosen && index === items.length - 1 && isFinishedAnswer(item)}
        hasChoiceChips={hasChoiceChips && index === items.length - 1}
        story={story}
      />
    )
  })

  return (
    <div className="qc-chat-col">
      {card && <TavernStageBackdrop card={card} />}
      {items[0] && <time className="qc-chat-date">{formatDateTime(items[0].createdAt)}</time>}
      {rows}
      {stage !== 'chat' && <StoryChoices form="flow" />}
      <AboveComposer />
      <UnansweredNote items={items} answered={answered} />
      {chart && <DivinationSnapshot snapshot={chart} />}
    </div>
  )
}

/** Comes with the messages that it belongs to: a moment later it would push them away. */
function AboveComposer() {
  // The place is a DOM node kept in the page store. Until it is there, nothing is drawn;
  // afterwards the portal puts the content there while it still mounts and unmounts with this
  // list.
  const place = useChatPageState(state => state.composerTop)
  const { stage } = useStory()
  return (
    place &&
    createPortal(
      <>
        <StateBoard />
        {stage === 'chat' && <StoryChoices form="dock" />}
      </>,
      place,
    )
  )
}

const isFinishedAnswer = ({ role, status }: ChatItem): boolean =>
  role === 'assistant' && (status === 'completed' || status === 'cancelled')

/** The device's copy may end here. */
const COPY_LENGTH = 30

/** Whether no older message is missing. */
const hasWholeTalk = ({ items, itemsFromCache, messagesHasMore }: ChatState): boolean =>
  !messagesHasMore && !(itemsFromCache && items.length >= COPY_LENGTH)

/** Every model that a message may name, by id. */
function useModels(): ReadonlyMap<string, Model> {
  const models = useChat(state => state.models)
  const groups = useChat(state => state.groups)
  return useMemo(() => {
    // A Map keeps the last entry for a repeated id, so the plain model list wins over the groups.
    // The groups may not be loaded yet and then count as empty.
    const known = [...(groups ?? []).flatMap(group => group.models), ...models]
    return new Map(known.map(model => [model.id, model]))
  }, [models, groups])
}

interface UnansweredNoteProps extends Pick<MessageListProps, 'answered'> {
  readonly items: readonly ChatItem[]
}

/** A last question that nobody has ever answered can be asked again. */
function UnansweredNote({ items, answered }: UnansweredNoteProps) {
  const { t } = useI18n()
  const { regenerate } = useChatActions()
  const isBusy = useChat(state => state.phase !== 'idle' || state.loading)
  // Every render adds to the parent's set, which is harmless to repeat because ids are never taken
  // out. If an answer is later removed and its question stands last again, the id is still known
  // and no note appears.
  for (const [index, item] of items.entries()) {
    if (item.role === 'user' && item.serverId && items[index + 1]?.role === 'assistant') {
      answered.add(item.serverId)
    }
  }
  const last = items.at(-1)
  // Without a server id the question has not been confirmed as stored, so it is not offered again.
  if (last?.role !== 'user' || !last.serverId || answered.has(last.serverId)) return null
  // A failed question says so itself, and offers more.
  if (last.status === 'failed') return null
  return (
    <div className="qc-msg-kept" role="status">
      <span>{t('这条提问没有等到回答，上次可能失败或被中断')}</span>
      <Button small disabled={isBusy} onClick={() => regenerate(last)}>
        {t('重新回答')}
      </Button>
    </div>
  )
}
