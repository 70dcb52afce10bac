/*
 * Builds model records and checks their costs. savedModel merges input with the stored model into
 * a new object and leaves both untouched, so a caller can check the result before storing it.
 * adminModelView goes the other way and turns a stored model into the operators' view, adding what
 * is kept elsewhere in the state: its groups and its last status change.
 */
import type { AdminModel, ModelCosts, ModelInput, ModelPrices } from '../../../core/api/types'
import { modelVendorName } from '../../../core/modelVendor'
import { refusal } from '../../engine/errors'
import { textOrNull } from '../../shared/textOrNull'
import type { DemoState, StoredModel } from '../../state/types'

/**
 * Limits both model ids and aliases, counted in UTF-16 units after trimming.
 */
export const MAX_MODEL_ID = 64

/**
 * The view spreads these nulls before the model, so a cost field that the record lacks shows as
 * null, while a stored figure overrides it.
 */
const NO_COSTS: Readonly<ModelCosts> = {
  inputCostPerMillionMicrounits: null,
  outputCostPerMillionMicrounits: null,
  cachedInputCostPerMillionMicrounits: null,
  cacheWriteCostPerMillionMicrounits: null,
  cacheWrite1hCostPerMillionMicrounits: null,
  imageCostMicrounits: null,
  videoCostPerSecondMicrounits: null,
  ttsCostPerKcharMicrounits: null,
}

/** A model as operators see it, with its live price groups. */
export const adminModelView = (state: DemoState, model: StoredModel): AdminModel => ({
  ...NO_COSTS,
  upstreamModel: '',
  ...model,
  groups: state.modelGroups
    .filter(({ archivedAt, modelIds }) => archivedAt === null && modelIds.includes(model.id))
    .map(({ id }) => id),
  lastStatusChange: state.modelStatusChanges.get(model.id) ?? null,
})

/** The model that a save makes of the input and of what is stored; a figure that is sent wins, null included. */
export function savedModel(id: string, input: ModelInput, stored: StoredModel | undefined) {
  // The input may carry the image price under a second name, imagePriceMicrounits. It is spread
  // last, so it wins when both are sent.
  const sent = {
    ...input,
    ...(input.imagePriceMicrounits !== undefined && {
      imagePricePerImageMicrounits: input.imagePriceMicrounits,
    }),
  }
  // With 500 stored, sending nothing gives 500, sending null gives null and sending 0 gives 0. A
  // plain ?? chain would turn a sent null back into 500. The input and output prices then turn
  // null into 0, as they are plain numbers.
  const figure = (field: keyof ModelPrices | keyof ModelCosts) =>
    (sent[field] === undefined ? stored?.[field] : sent[field]) ?? null
  // The vendor is derived from the model name only for a new model. A stored vendor stays as it
  // is, even when the upstream model changes.
  const knownVendor = stored ? stored.vendor : modelVendorName(input.upstreamModel || id)
  // Most fields fall back with ??, so an empty description clears the stored one. upstreamModel
  // uses ||, so an empty text falls back to the stored name and then to the id. The result has no
  // isDefault, which matters when it is assigned over a stored model.
  return {
    id,
    displayName: input.displayName,
    provider: stored?.provider ?? 'configured',
    vendor: textOrNull(input.vendor === undefined ? knownVendor : input.vendor),
    description: input.description ?? stored?.description ?? '',
    capabilities: input.capabilities ?? stored?.capabilities ?? ['text'],
    inputPricePerMillionMicrounits: figure('inputPricePerMillionMicrounits') ?? 0,
    outputPricePerMillionMicrounits: figure('outputPricePerMillionMicrounits') ?? 0,
    cachedInputPricePerMillionMicrounits: figure('cachedInputPricePerMillionMicrounits'),
    cacheWritePricePerMillionMicrounits: figure('cacheWritePricePerMillionMicrounits'),
    cacheWrite1hPricePerMillionMicrounits: figure('cacheWrite1hPricePerMillionMicrounits'),
    imagePricePerImageMicrounits: figure('imagePricePerImageMicrounits'),
    videoPricePerSecondMicrounits: figure('videoPricePerSecondMicrounits'),
    ttsPricePerKcharMicrounits: figure('ttsPricePerKcharMicrounits'),
    inputCostPerMillionMicrounits: figure('inputCostPerMillionMicrounits'),
    outputCostPerMillionMicrounits: figure('outputCostPerMillionMicrounits'),
    cachedInputCostPerMillionMicrounits: figure('cachedInputCostPerMillionMicrounits'),
    cacheWriteCostPerMillionMicrounits: figure('cacheWriteCostPerMillionMicrounits'),
    cacheWrite1hCostPerMillionMicrounits: figure('cacheWrite1hCostPerMillionMicrounits'),
    imageCostMicrounits: figure('imageCostMicrounits'),
    videoCostPerSecondMicrounits: figure('videoCostPerSecondMicrounits'),
    ttsCostPerKcharMicrounits: figure('ttsCostPerKcharMicrounits'),
    priceVersion: input.priceVersion ?? stored?.priceVersion ?? '2026-07-01',
    contextWindow: input.contextWindow ?? stored?.contextWindow ?? 128_000,
    status: input.status,
    upstreamModel: input.upstreamModel || stored?.upstreamModel || id,
  } satisfies StoredModel
}

/**
 * Null means that no amount is registered and passes, as does 0; -1, 1.5 and numbers beyond the
 * safe integers do not.
 */
const isAmount = (value: number | null) => value === null || (Number.isSafeInteger(value) && value >= 0)

/**
 * Works on the merged model, so costs kept from the stored record are checked along with the sent
 * ones.
 */
export function checkCosts(model: ModelCosts): void {
  const tokenCosts = [
    model.inputCostPerMillionMicrounits,
    model.outputCostPerMillionMicrounits,
    model.cachedInputCostPerMillionMicrounits,
    model.cacheWriteCostPerMillionMicrounits,
    model.cacheWrite1hCostPerMillionMicrounits,
  ]
  // Token costs go first, so a model with a bad token cost and a bad TTS cost is refused with
  // INVALID_COST.
  if (!tokenCosts.every(isAmount)) throw refusal(400, 'INVALID_COST', '成本须为 ≥0 的整数微元')
  if (!isAmount(model.ttsCostPerKcharMicrounits)) {
    throw refusal(400, 'INVALID_TTS_COST', '配音成本 ttsCostPerKcharMicrounits 须为 ≥0 的整数微元')
  }
}
