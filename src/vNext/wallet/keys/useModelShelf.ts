import { useCallback, useMemo } from 'react'
import type { Model, ModelGroupList } from '../../core/api/types'
import { useApi } from '../../core/contexts'
import { type AsyncResourceState, useAsyncResource } from '../../shell/kit/data/useAsyncResource'
import { type ModelShelf, modelsForGroup, shelfModels } from './modelShelf'

export interface ModelShelfDesk {
  readonly state: AsyncResourceState<ModelShelf>
  /** Null where the account has no price groups, or as long as nobody knows. */
  readonly groupList: ModelGroupList | null
  /** For null, what a key gets that follows its account. */
  readonly modelsFor: (groupId: string | null) => readonly Model[]
  readonly findModel: (modelId: string) => Model | undefined
}

export function useModelShelf(): ModelShelfDesk {
  const { models } = useApi()
  const state = useAsyncResource<ModelShelf>(async () => {
    const groups = await models.groups().catch(() => null)
    return groups && groups.items.length > 0 ? { groups } : { flat: (await models.list()).items }
  }, [models])

  const shelf = state.status === 'ready' ? state.data : undefined
  const byId = useMemo(() => new Map(shelfModels(shelf).map(model => [model.id, model])), [shelf])
  const modelsFor = useCallback((groupId: string | null) => modelsForGroup(shelf, groupId), [shelf])
  const findModel = useCallback((modelId: string) => byId.get(modelId), [byId])
  const groupList = shelf?.groups ?? null
  return useMemo(() => ({ state, groupList, modelsFor, findModel }), [state, groupList, modelsFor, findModel])
}
