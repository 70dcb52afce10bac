import type { ChatItem, Model, ModelGroupView, RoleCard, Stateboard } from '../../../core/api/types'
import { filterAllowedModels, isChatUsableModel, isTextChatModel } from '../../../shell/kit/models'
import type { RoleplayPersona } from '../../message/messageProps'
import type { Stage } from '../../state/chatPage'

/** What a role-play conversation brings along; all empty for a chat. */
export interface Story {
  readonly isRoleplay: boolean
  readonly stage: Stage
  readonly card: RoleCard | null
  readonly persona: RoleplayPersona | undefined
}

/** The newest state board and the one before it. */
export function latestBoards(items: readonly ChatItem[]): readonly [Stateboard | null, Stateboard | null] {
  const boards: Stateboard[] = []
  for (let index = items.length - 1; index >= 0 && boards.length < 2; index--) {
    const board = items[index]?.stateboard
    if (board && Object.keys(board).length > 0) boards.push(board)
  }
  return [boards[0] ?? null, boards[1] ?? null]
}

interface Offer {
  readonly models: readonly Model[]
  readonly groups: readonly ModelGroupView[] | null
  readonly activeGroupId: string | null
  readonly divinationModels: readonly string[]
  /** The tavern's own list; null outside it. */
  readonly tavernModels: readonly string[] | null
}

/** The models that the open conversation may use. */
export function offeredModels(offer: Offer): readonly Model[] {
  const group = offer.groups?.find(({ id }) => id === offer.activeGroupId)
  const usable = (group && !group.isDefault ? group.models : offer.models).filter(isChatUsableModel)
  const divined = filterAllowedModels(usable, offer.divinationModels)
  // One that draws tells no story.
  return offer.tavernModels
    ? filterAllowedModels(divined.filter(isTextChatModel), offer.tavernModels)
    : divined
}
