import type { QichuanApi } from '../../../core/api/QichuanApi'
import type { AdminModelGroup, NamedRef } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { mergeLists, type SharedFields } from '../../../shell/kit/data/mergeChanges'

/** What an account or an invitation may use: the models of these groups, or without any all public ones. */
export interface GroupBinding {
  readonly groupIds: readonly string[]
}

/** The groups that can be bound. Archived ones cannot. */
export const bindableGroups = async (admin: QichuanApi['admin']): Promise<AdminModelGroup[]> =>
  (await admin.modelGroups()).filter(({ archivedAt }) => !archivedAt)

/** Groups that were archived since they were bound drop out. */
export const withoutArchived = <Owner extends { readonly modelGroups: readonly NamedRef[] }>(
  owner: Owner,
  candidates: readonly AdminModelGroup[],
): Owner => ({
  ...owner,
  modelGroups: owner.modelGroups.filter(({ id }) => candidates.some(group => group.id === id)),
})

const merge = mergeLists<string>()

export const bindingFields = (candidates: readonly AdminModelGroup[]): SharedFields<GroupBinding> => ({
  groupIds: {
    label: '模型分组',
    meaning: ids => [...ids].sort(),
    merge: (...sides) => {
      const merged = merge(...sides)
      // An empty list allows everything: it must not come about by itself, nor be cut down to what was added.
      return [merged, ...sides].some(({ length }) => length === 0) ? undefined : merged
    },
    show: ids =>
      candidates
        .filter(({ id }) => ids.includes(id))
        .map(({ name }) => translate(name))
        .join(translate('、')) || translate('不限'),
  },
})
