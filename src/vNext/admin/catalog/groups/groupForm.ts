import type { AdminModelGroup, ModelGroupInput } from '../../../core/api/types'
import { parseDecimal6 } from '../../../shell/kit/format'
import { formatMarkup } from '../rules/priceFloor'

/** A price group as the editor holds it. */
export interface GroupForm {
  readonly id: string
  readonly name: string
  readonly description: string
  readonly multiplier: string
  readonly visible: boolean
  readonly sortOrder: string
  /** Ids of models, in the order in which they were chosen. */
  readonly members: readonly string[]
}

const MAX_ID_LENGTH = 64

const NEW_GROUP: GroupForm = {
  id: '',
  name: '',
  description: '',
  multiplier: '',
  visible: true,
  sortOrder: '0',
  members: [],
}

export function groupFormOf(group: AdminModelGroup | null): GroupForm {
  if (!group) return NEW_GROUP
  return {
    id: group.id,
    name: group.name,
    description: group.description ?? '',
    multiplier: formatMarkup(group.multiplierMicros),
    visible: group.visible,
    sortOrder: String(group.sortOrder),
    members: group.models.map(({ id }) => id),
  }
}

export const ID_TAKEN = '该分组 ID 已存在；要改它请从列表「编辑」进入，要新建请换一个 ID'

/** What is sent for a group: `models` is its whole membership. */
export type GroupBody = Required<Omit<ModelGroupInput, 'description' | 'allowBelowCost'>> &
  Pick<ModelGroupInput, 'description' | 'allowBelowCost'>

export interface CheckedGroup {
  readonly id: string
  readonly body: GroupBody
}

interface GroupCheck {
  /** As it was opened; null for a new one. */
  readonly group: AdminModelGroup | null
  readonly existingIds: readonly string[]
  /** Somebody has said that prices below cost are meant. */
  readonly confirmed: boolean
}

/** The input to send, or what is wrong with the form, as a text key. */
export function checkGroupForm(
  form: GroupForm,
  { group, existingIds, confirmed }: GroupCheck,
): CheckedGroup | { readonly fault: string } {
  const id = form.id.trim()
  const name = form.name.trim()
  if (!id || !name) return { fault: '分组 ID 与名称为必填' }
  if (id.length > MAX_ID_LENGTH || /\s/.test(id)) return { fault: '分组 ID 需为 1–64 个字符且不含空白字符' }
  if (!group && existingIds.includes(id)) return { fault: ID_TAKEN }

  const multiplier = parseDecimal6(form.multiplier)
  if (!multiplier) return { fault: '倍率需为大于 0 的数（如 2 或 1.5，最多 6 位小数）' }
  const sortText = form.sortOrder.trim()
  if (!/^-?\d+$/.test(sortText)) return { fault: '排序需为整数（数字小的靠前）' }

  const description = form.description.trim()
  return {
    id,
    body: {
      name,
      // An empty one clears what is stored.
      ...((group || description) && { description }),
      multiplierMicros: Math.round(multiplier * 1_000_000),
      visible: group?.isDefault || form.visible,
      sortOrder: Number(sortText),
      models: [...form.members],
      ...(confirmed && { allowBelowCost: true }),
    },
  }
}
