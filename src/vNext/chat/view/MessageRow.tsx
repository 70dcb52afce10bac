import { memo } from 'react'
import type { ChatItem, Model } from '../../core/api/types'
import { RoleplayTtsButton } from '../../roleplay/RoleplayTtsButton'
import { TavernChapterHeading } from '../../roleplay/TavernChapterHeading'
import { isImageEditModel } from '../../shell/kit/models'
import { MessageItem } from '../message/MessageItem'
import { useDocActions } from './documents/useDocActions'
import type { Story } from './story/story'

export interface MessageRowProps {
  readonly item: ChatItem
  /** The question that an answer belongs to. */
  readonly question: ChatItem | null
  /** The answer's number among all answers, from 0; null while older ones are missing. */
  readonly ordinal: number | null
  readonly model: Model | undefined
  readonly isLocated: boolean
  readonly isToolbarOpen: boolean
  readonly offersTools: boolean
  readonly hasChoiceChips: boolean
  readonly story: Story
}

/** A message with what a story puts around it. A piece of an answer draws its own row alone. */
export const MessageRow = memo(function MessageRow(props: MessageRowProps) {
  const { item, question, ordinal, model, isLocated, isToolbarOpen, offersTools, hasChoiceChips, story } =
    props
  const { role, status, serverId } = item
  const isAnswer = role === 'assistant'
  const docActions = useDocActions(item, question)
  return (
    <>
      {story.stage === 'script' && isAnswer && status !== 'failed' && (
        <TavernChapterHeading ordinal={ordinal} board={item.stateboard} />
      )}
      <MessageItem
        item={item}
        modelName={model?.displayName ?? item.model ?? ''}
        imageEditRun={model !== undefined && isImageEditModel(model)}
        flash={isLocated}
        toolbarVisible={isToolbarOpen}
        offersTools={offersTools}
        docActions={docActions}
        hideBoardFence={story.isRoleplay}
        hideStoryOptions={hasChoiceChips}
        roleplayPersona={story.persona}
      />
      {story.isRoleplay && isAnswer && status === 'completed' && serverId && (
        <RoleplayTtsButton messageId={serverId} />
      )}
    </>
  )
})
