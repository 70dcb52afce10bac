import type { ChatStreamRequest, Conversation, ModelGroup } from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import type { DemoState } from '../../state/types'

/** The price group that a turn is charged in: the one it asks for, or the default one if there is any. */
export function resolveTurnGroup(
  { modelGroups }: DemoState,
  conversation: Conversation | undefined,
  { group: groupId, model }: ChatStreamRequest,
): ModelGroup | undefined {
  const isOpen = ({ visible, archivedAt }: ModelGroup) => visible && archivedAt === null
  if (groupId === undefined) return modelGroups.find(group => group.isDefault && isOpen(group))

  const group = modelGroups.find(({ id }) => id === groupId)
  // A conversation may stay in its group when nobody can choose it any more.
  if (!group || !(isOpen(group) || conversation?.modelGroupId === groupId)) {
    throw refusal(404, 'GROUP_NOT_FOUND', '分组不存在')
  }
  if (!group.modelIds.includes(model)) {
    throw refusal(422, 'MODEL_NOT_IN_GROUP', '所选模型不在该分组内，请先切换模型或分组')
  }
  return group
}
