import type { AdminModelGroup, NamedRef } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { mergeLists, type SharedFields } from '../../../shell/kit/data/mergeChanges'

/** What an account or an invitation may use: the models of these groups, or without any all public ones. */
export interface GroupBinding {
  readonly groupIds: readonly string[]
}

/** Archived groups drop out. */
export const bindingOf = (
  groups: readonly NamedRef[],
  candidates: readonly AdminModelGroup[],
): GroupBinding => ({
  groupIds: groups.map(({ id }) => id).filter(id => candidates.some(group => group.id === id)),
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
