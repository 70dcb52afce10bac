import { useState } from 'react'
import type { AdminModel, DefaultModelIds } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { type AsyncResourceState, useAsyncResource } from '../../../shell/kit/data/useAsyncResource'

export interface ModuleDefaults {
  readonly ids: DefaultModelIds
  /** The models of the role-play; all when it names none. */
  readonly allowed: readonly string[]
}

/** Read together with the list of models, and again with every newer one: it may have moved a default. */
export function useModuleDefaults(
  models: readonly AdminModel[] | undefined,
): AsyncResourceState<ModuleDefaults> {
  const api = useApi()
  const [list, setList] = useState({ models, renewals: 0 })
  if (list.models !== models) setList({ models, renewals: list.renewals + (list.models ? 1 : 0) })
  return useAsyncResource(
    async () => {
      const [ids, allowed] = await Promise.all([
        api.admin.defaultModels(),
        // Without the list of the role-play the backend still refuses what is not on it.
        api.admin.roleplaySettings().then(
          ({ allowedModels }) => allowedModels,
          () => [],
        ),
      ])
      return { ids, allowed }
    },
    [api, list.renewals],
    { keepDataOnError: true },
  )
}
