import type { AdminModel, ModelInput } from '../../../core/api/types'

/**
 * What a save has to send of all that the form says: a stored model keeps what is left out. Null where the model is
 * as the form says already.
 */
export function changesOf(model: AdminModel, body: ModelInput): ModelInput | null {
  const stored: Readonly<Record<string, unknown>> = {
    ...model,
    imagePriceMicrounits: model.imagePricePerImageMicrounits,
  }
  const changed = Object.entries(body).filter(([field, value]) => !isSame(value, stored[field]))
  const { displayName, status } = body
  return changed.length > 0 ? { ...Object.fromEntries(changed), displayName, status } : null
}

const isSame = (one: unknown, other: unknown): boolean => comparable(one) === comparable(other)

/** Capabilities mean the same in any order. */
const comparable = (value: unknown): string =>
  JSON.stringify(Array.isArray(value) ? value.toSorted() : (value ?? ''))
