import type { AdminModel, AdminModelGroup, ModelGroupInput } from '../../../core/api/types'
import { mergeLists, type SharedFields } from '../../../shell/kit/data/mergeChanges'
import { formatMultiplier, parseDecimal6 } from '../../../shell/kit/format'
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

export const groupFormOf = (group: AdminModelGroup | null): GroupForm =>
  group
    ? {
        id: group.id,
        name: group.name,
        description: group.description ?? '',
        multiplier: formatMarkup(group.multiplierMicros),
        visible: group.visible,
        sortOrder: String(group.sortOrder),
        members: group.models.map(({ id }) => id),
      }
    : NEW_GROUP

const trimmed = (text: string) => text.trim()
const microsOf = (multiplier: string) => Math.round((parseDecimal6(multiplier) ?? 0) * 1_000_000)

export const GROUP_FIELDS: SharedFields<GroupForm> = {
  id: { label: '分组 ID', meaning: trimmed },
  name: { label: '名称', meaning: trimmed },
  description: { label: '描述（用户可见，选填）', meaning: trimmed },
  multiplier: {
    label: '倍率（倍数）',
    meaning: typed => microsOf(typed) || typed,
    show: typed => (microsOf(typed) ? formatMultiplier(microsOf(typed)) : typed),
  },
  visible: { label: '对用户可见' },
  sortOrder: { label: '排序', meaning: trimmed },
  // Their order is the shelf's.
  members: { label: '组内模型', meaning: ids => ids.toSorted(), merge: mergeLists() },
}

/** Models that have left the shelf drop out: nobody could untick them. */
export function membersOn(shelf: readonly AdminModel[], members: readonly string[]): readonly string[] {
  const ids = new Set(shelf.map(({ id }) => id))
  return members.filter(id => ids.has(id))
}

interface GroupCheck {
  /** As it is stored; null for a new one. */
  readonly group: AdminModelGroup | null
  readonly existingIds: readonly string[]
}

/** What is wrong with the form, as a text key; null for one that may be sent. */
export function groupFault(form: GroupForm, { group, existingIds }: GroupCheck): string | null {
  const id = form.id.trim()
  if (!id || !form.name.trim()) return '分组 ID 与名称为必填'
  if (id.length > MAX_ID_LENGTH || /\s/.test(id)) return '分组 ID 需为 1–64 个字符且不含空白字符'
  if (!group && existingIds.includes(id)) {
    return '该分组 ID 已存在；要改它请从列表「编辑」进入，要新建请换一个 ID'
  }
  if (!parseDecimal6(form.multiplier)) return '倍率需为大于 0 的数（如 2 或 1.5，最多 6 位小数）'
  return /^-?\d+$/.test(form.sortOrder.trim()) ? null : '排序需为整数（数字小的靠前）'
}

/** What is sent for a form without a fault: `models` is the whole membership. */
export function groupInputOf(form: GroupForm, group: AdminModelGroup | null) {
  const description = form.description.trim()
  return {
    name: form.name.trim(),
    // An empty one clears what is stored.
    ...((group || description) && { description }),
    multiplierMicros: microsOf(form.multiplier),
    visible: group?.isDefault || form.visible,
    sortOrder: Number(form.sortOrder),
    models: [...form.members],
  } satisfies ModelGroupInput
}
