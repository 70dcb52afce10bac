import type { Model, UsageRecord } from '../../core/api/types'

/** Model ids with the names that users know them by. */
export type ModelNames = ReadonlyMap<string, string>

export const namesOf = (models: readonly Model[]): ModelNames =>
  new Map(models.map(({ id, displayName }) => [id, displayName]))

export const usageModelName = (
  { model, modelDisplayName }: Pick<UsageRecord, 'model' | 'modelDisplayName'>,
  catalogue: ModelNames,
): string => modelDisplayName || catalogue.get(model) || model

/** Adds the models that only records speak of; the same map when there is none that is new. */
export function withRecordModels(
  seen: ModelNames,
  records: readonly UsageRecord[],
  catalogue: ModelNames,
): ModelNames {
  const found = new Map(seen)
  for (const { model, modelDisplayName } of records) {
    if (model && !catalogue.has(model) && !found.has(model)) found.set(model, modelDisplayName || model)
  }
  return found.size > seen.size ? found : seen
}

/** What the list can be filtered by: the catalogue, then what only records speak of. */
export const usageModelChips = (catalogue: ModelNames, recordModels: ModelNames): ModelNames =>
  new Map([...catalogue, ...[...recordModels].filter(([id]) => !catalogue.has(id))])
