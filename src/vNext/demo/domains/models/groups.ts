/*
 * Manages the price groups: listing, saving, archiving, restoring and choosing the default. A save
 * merges the input with the stored group into a separate object, checks the resulting prices, and
 * only then touches the state. Archiving only sets archivedAt, so the group keeps its members and
 * multiplier for a later restore. The operations together keep the default group visible and
 * unarchived: each one that could break this refuses instead.
 */
import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminModelGroup, ModelGroup, ModelGroupInput } from '../../../core/api/types'
import type { DemoContext } from '../../engine/context'
import { notFoundError, refusal } from '../../engine/errors'
import { compareText } from '../../engine/paging'
import { PLAIN_MULTIPLIER } from '../../shared/prices'
import type { DemoState, StoredModel } from '../../state/types'
import { checkGroupPriceFloor } from './priceGuards'

/**
 * Both bounds are inclusive: 10,000 is accepted and 9,999 is refused.
 */
const MIN_MULTIPLIER = 10_000
const MAX_MULTIPLIER = 1_000_000_000

/**
 * The id settles ties in sortOrder, so groups with the same number still have a fixed order.
 */
export const compareGroups = (a: ModelGroup, b: ModelGroup) =>
  a.sortOrder - b.sortOrder || compareText(a.id, b.id)

/**
 * The members come in the order of state.models, not in that of modelIds, and an id without a
 * model is left out.
 */
const adminModelGroupView = (state: DemoState, { modelIds, ...group }: ModelGroup): AdminModelGroup => ({
  ...group,
  models: state.models
    .filter(({ id }) => modelIds.includes(id))
    .map(({ id, displayName }) => ({ id, displayName })),
})

function requireGroup({ modelGroups }: DemoState, groupId: string): ModelGroup {
  const group = modelGroups.find(({ id }) => id === groupId)
  if (!group) throw notFoundError('分组')
  return group
}

/**
 * Unlike the view, this keeps the order of modelIds, which decides the model that a price refusal
 * names first. Ids without a model fall out, as flatMap flattens the empty array.
 */
const modelsOf = ({ models }: DemoState, modelIds: readonly string[]): StoredModel[] =>
  modelIds.flatMap(modelId => models.find(({ id }) => id === modelId) ?? [])

/**
 * An undefined group means that the save creates one. Fields left undefined are not checked, since
 * the save then keeps the stored or initial value.
 */
function checkInput({ models }: DemoState, group: ModelGroup | undefined, input: ModelGroupInput): void {
  if (group && group.archivedAt !== null) {
    throw refusal(409, 'GROUP_ARCHIVED', '该分组已停用，恢复后才能编辑')
  }
  const { multiplierMicros, models: modelIds } = input
  if (!group && (input.name === undefined || multiplierMicros === undefined)) {
    throw refusal(400, 'INVALID_GROUP_INPUT', '新建分组必须提供名称与倍率')
  }
  if (multiplierMicros !== undefined) {
    const isInRange = multiplierMicros >= MIN_MULTIPLIER && multiplierMicros <= MAX_MULTIPLIER
    // The integer test also catches fractions inside the range, such as 10,000.5. NaN fails both
    // tests.
    if (!Number.isSafeInteger(multiplierMicros) || !isInRange) {
      throw refusal(400, 'INVALID_GROUP_MULTIPLIER', '倍率需为大于 0 的数')
    }
  }
  if (group?.isDefault && input.visible === false) {
    throw refusal(400, 'DEFAULT_GROUP_MUST_BE_VISIBLE', '默认分组必须保持可见')
  }
  if (modelIds) {
    // A set drops repeats, so ["a", "a"] gives size 1 against length 2 and is refused.
    if (new Set(modelIds).size < modelIds.length) {
      throw refusal(400, 'INVALID_GROUP_MEMBERS', '成员列表不能包含重复模型')
    }
    const missing = modelIds.find(modelId => !models.some(({ id }) => id === modelId))
    if (missing !== undefined) throw refusal(400, 'MODEL_NOT_FOUND', `模型 ${missing} 不存在`)
  }
}

/** The price groups, which sell their models at a multiple of the plain price. */
export function createGroupOperations({ state, nowText, adminRead, write, writeOnce }: DemoContext) {
  return {
    modelGroups: includeArchived =>
      adminRead(
        () =>
          state.modelGroups
            .filter(({ archivedAt }) => includeArchived || archivedAt === null)
            .sort(compareGroups)
            .map(group => adminModelGroupView(state, group)),
        { emptyValue: [] },
      ),

    saveModelGroup: (groupId, input, key) =>
      writeOnce('admin.model-group.save', key, { groupId, input }, () => {
        const id = groupId.trim()
        // The lookup uses the trimmed id, so " vip " edits the group "vip" and does not create a
        // second one.
        const stored = state.modelGroups.find(group => group.id === id)
        checkInput(state, stored, input)

        const now = nowText()
        // A new group starts from these values, so the merge below works the same way for both
        // cases.
        const group: ModelGroup = stored ?? {
          id,
          name: id,
          description: null,
          multiplierMicros: PLAIN_MULTIPLIER,
          visible: true,
          isDefault: false,
          sortOrder: 0,
          modelIds: [],
          archivedAt: null,
          createdAt: now,
          updatedAt: now,
        }
        // Undefined keeps the description, while null clears it, which ?? could not tell apart.
        const description = input.description === undefined ? group.description : input.description
        // The spread copies the group, so a refusal by the price check below leaves the stored one
        // unchanged. The member list is copied too and is not shared with the input.
        const saved: ModelGroup = {
          ...group,
          name: input.name ?? group.name,
          description: (stored ? description : description?.trim()) || null,
          multiplierMicros: input.multiplierMicros ?? group.multiplierMicros,
          visible: input.visible ?? group.visible,
          sortOrder: input.sortOrder ?? group.sortOrder,
          modelIds: [...(input.models ?? group.modelIds)],
          updatedAt: now,
        }
        // The check sees the merged values, so it catches a lower multiplier as well as a newly
        // added member that sells too cheaply.
        if (input.allowBelowCost !== true) {
          checkGroupPriceFloor(state, modelsOf(state, saved.modelIds), saved.multiplierMicros)
        }
        if (stored) Object.assign(stored, saved)
        else state.modelGroups.push(saved)
        return adminModelGroupView(state, saved)
      }),

    archiveModelGroup: groupId =>
      write(() => {
        const group = requireGroup(state, groupId)
        if (group.isDefault) {
          throw refusal(400, 'GROUP_IS_DEFAULT', '默认分组不能停用，请先把默认切给其他分组')
        }
        // Archiving again changes nothing, so the first archivedAt stays.
        if (group.archivedAt !== null) return
        // The parameter names just the field it needs, so the same test serves users and invites.
        const isBound = ({ modelGroups }: { modelGroups: { id: string }[] }) =>
          modelGroups.some(({ id }) => id === groupId)
        const users = state.adminUsers.filter(isBound).length
        const invites = state.adminInvites.filter(isBound).length
        if (users > 0 || invites > 0) {
          throw refusal(
            409,
            'GROUP_IN_USE',
            `分组仍被 ${users} 个用户、${invites} 枚邀请码绑定为权限，请先解除绑定`,
          )
        }
        group.archivedAt = nowText()
        group.updatedAt = group.archivedAt
      }),

    restoreModelGroup: (groupId, input) =>
      write(() => {
        const group = requireGroup(state, groupId)
        // Saving a model checks only groups that are not archived. Prices and costs may have moved
        // since the group was archived, so they are checked again here.
        if (input?.allowBelowCost !== true) {
          checkGroupPriceFloor(state, modelsOf(state, group.modelIds), group.multiplierMicros)
        }
        group.archivedAt = null
        group.updatedAt = nowText()
      }),

    setDefaultModelGroup: (groupId, key) =>
      writeOnce('admin.model-group.set-default', key, { groupId }, () => {
        // An absent group and an archived one get the same refusal.
        const chosen = state.modelGroups.find(({ id }) => id === groupId)
        if (!chosen || chosen.archivedAt !== null) {
          throw refusal(404, 'GROUP_NOT_FOUND', '分组不存在或已停用')
        }
        if (!chosen.visible) {
          throw refusal(400, 'DEFAULT_GROUP_MUST_BE_VISIBLE', '默认分组必须可见，请先打开该分组的可见性')
        }
        // One pass marks the chosen group and clears all others, so exactly one default remains.
        for (const group of state.modelGroups) group.isDefault = group === chosen
      }),
  } satisfies Partial<QichuanApi['admin']>
}
