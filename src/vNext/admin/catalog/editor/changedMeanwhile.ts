import type { AdminModel, ModelInput } from '../../../core/api/types'

type SavedField = Exclude<keyof ModelInput, 'allowBelowCost' | 'priceVersion'>

/** The fields besides prices and costs, as the editor calls them. */
const FIELD_NAMES: Partial<Record<string, string>> = {
  displayName: '展示名称',
  vendor: '供应商',
  description: '描述',
  capabilities: '能力',
  status: '状态',
  upstreamModel: '上游模型',
  contextWindow: '上下文',
} satisfies Partial<Record<SavedField, string>>

const nameOf = (field: string): string => FIELD_NAMES[field] ?? (field.includes('Cost') ? '成本' : '价格')

/** Capabilities mean the same in any order. */
const comparable = (value: unknown): string =>
  JSON.stringify(Array.isArray(value) ? [...value].sort() : (value ?? ''))

const isSame = (one: unknown, other: unknown): boolean => comparable(one) === comparable(other)

/** The stored field that a field of a save becomes. */
const storedField = (field: string): string =>
  field === 'imagePriceMicrounits' ? 'imagePricePerImageMicrounits' : field

/**
 * The save with everything that the form left as it was opened as it is stored now: who mends a description does
 * not bring back yesterday's price, nor a model that the sentinel has just taken off.
 */
export function withoutStaleFields(opened: AdminModel, current: AdminModel, body: ModelInput): ModelInput {
  const before: Readonly<Record<string, unknown>> = { ...opened }
  const now: Readonly<Record<string, unknown>> = { ...current }
  const renewed = Object.entries(body).flatMap(([field, value]) => {
    const stored = storedField(field)
    const isStale = stored in now && isSame(value, before[stored]) && !isSame(value, now[stored])
    return isStale ? [[field, now[stored]] as const] : []
  })
  return { ...body, ...Object.fromEntries(renewed) }
}

/**
 * What somebody else, or the sentinel, changed since the editor opened and this save would change back: the
 * names of the fields, as text keys. What already is as the save wants it is no loss.
 */
export function changedMeanwhile(opened: AdminModel, current: AdminModel, body: ModelInput): string[] {
  const before: Readonly<Record<string, unknown>> = { ...opened }
  const now: Readonly<Record<string, unknown>> = { ...current }
  const { allowBelowCost: _, priceVersion: __, imagePriceMicrounits, ...others } = body
  const sent = {
    ...others,
    ...(imagePriceMicrounits !== undefined && { imagePricePerImageMicrounits: imagePriceMicrounits }),
  }
  const lost = Object.entries(sent).filter(
    ([field, value]) => !isSame(now[field], before[field]) && !isSame(now[field], value),
  )
  return [...new Set(lost.map(([field]) => nameOf(field)))]
}
