/*
 * Puts together the catalogue's part of the API: what users may read, written out here, and what
 * the console may do, merged from four sets of operations. All of them get the same context, so a
 * change made in the console shows in the next list a user reads.
 */
import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { priceForGroup } from '../state/groupPrices'
import { createAliasOperations } from './models/aliases'
import { createDefaultModelOperations, defaultModelIds } from './models/defaults'
import { compareGroups, createGroupOperations } from './models/groups'
import { createShelfOperations } from './models/shelf'

/** The models on offer, with their prices, aliases, defaults and price groups. */
export function createCatalogueDomain(context: DemoContext) {
  const { state, read } = context
  return {
    models: {
      list: () =>
        read(() => {
          // The single default is the chat entry of the same set, so the two fields cannot
          // disagree.
          const defaults = defaultModelIds(state)
          return { items: state.models, defaultModelId: defaults.chat, defaultModelIds: defaults }
        }),

      groups: () =>
        read(
          () => {
            // The filter yields a new array, so the sort, which works in place, leaves the stored
            // groups in their order.
            const groups = state.modelGroups
              .filter(({ visible, archivedAt }) => visible && archivedAt === null)
              .sort(compareGroups)
            // With no open default group the first open one is named, and with none at all an
            // empty string. Members are picked from the shelf, so they keep its order and an id
            // without a model drops out.
            return {
              defaultGroupId: (groups.find(({ isDefault }) => isDefault) ?? groups[0])?.id ?? '',
              restricted: false,
              items: groups.map(
                ({ id, name, description, multiplierMicros, isDefault, sortOrder, modelIds }) => ({
                  ...{ id, name, description, multiplierMicros, isDefault, sortOrder },
                  models: state.models
                    .filter(model => modelIds.includes(model.id))
                    .map(model => priceForGroup(model, multiplierMicros)),
                }),
              ),
            }
          },
          { emptyValue: { defaultGroupId: '', restricted: false, items: [] } },
        ),
    },

    admin: {
      ...createShelfOperations(context),
      ...createAliasOperations(context),
      ...createDefaultModelOperations(context),
      ...createGroupOperations(context),
    },
  } satisfies ApiPart
}
