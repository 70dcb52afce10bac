import type {
  AdminModel,
  AdminModelGroup,
  Model,
  ModelCapability,
  ModelHealthItem,
  ModelHealthStatus,
} from '../../core/api/types'
import { many, pick, textAt, timeAt } from './many'

/** For chat, pictures, videos and voices; in every status, with prices from nothing to very much. */
export const model = (vary: Partial<Model> = {}, index = 0): Model => ({
  id: `model-${index}`,
  displayName: textAt(index),
  provider: '栖川',
  vendor: pick(['GPT', 'Anthropic', null, '栖川'], index),
  description: textAt(index + 1),
  capabilities: pick<ModelCapability[]>(
    [['text', 'vision', 'files'], ['image'], ['video', 'video-image-ref'], ['tts'], ['text']],
    index,
  ),
  inputPricePerMillionMicrounits: pick([1_500_000, 0, 987_654_321], index),
  outputPricePerMillionMicrounits: pick([12_000_000, 0, 987_654_321], index),
  ...(index % 5 === 1 && { imagePricePerImageMicrounits: 300_000 }),
  ...(index % 5 === 2 && { videoPricePerSecondMicrounits: 900_000 }),
  ...(index % 5 === 3 && { ttsPricePerKcharMicrounits: 3_000_000 }),
  priceVersion: '2026-07-01',
  contextWindow: pick([400_000, 8_000, 2_000_000], index),
  status: pick(['available', 'degraded', 'maintenance', 'offline'], index),
  isDefault: index === 0,
  ...vary,
})
export const models = many(model)

/** Sold with a margin, below cost and without a registered cost; with two, one, no and unknown suppliers. */
export const adminModel = (vary: Partial<AdminModel> = {}, index = 0): AdminModel => ({
  ...model({}, index),
  inputCostPerMillionMicrounits: pick([1_000_000, null, 5_000_000_000], index),
  outputCostPerMillionMicrounits: pick([8_000_000, null, 5_000_000_000], index),
  cachedInputCostPerMillionMicrounits: null,
  cacheWriteCostPerMillionMicrounits: null,
  cacheWrite1hCostPerMillionMicrounits: null,
  imageCostMicrounits: null,
  videoCostPerSecondMicrounits: null,
  ttsCostPerKcharMicrounits: null,
  upstreamModel: index % 4 === 3 ? textAt(3) : `model-${index}`,
  groups: index % 3 === 2 ? [] : ['standard', 'premium'],
  enabledSupplierCount: pick([2, 1, 0, null], index),
  singleSupplier: index % 4 === 1,
  lastStatusChange:
    index % 4 === 2
      ? {
          action: 'model.auto_maintain',
          at: timeAt(index),
          source: 'model-watch',
          note: textAt(1),
          from: 'available',
          to: 'maintenance',
        }
      : null,
  ...vary,
})

/** The default, a hidden one, an empty one and an archived one. */
export const modelGroup = (vary: Partial<AdminModelGroup> = {}, index = 0): AdminModelGroup => ({
  id: `group-${index}`,
  name: textAt(index),
  description: index % 2 === 0 ? textAt(1) : null,
  multiplierMicros: pick([1_000_000, 2_000_000, 10_000, 1_000_000_000], index),
  visible: index % 4 !== 1,
  isDefault: index === 0,
  sortOrder: index * 10,
  archivedAt: index % 4 === 3 ? timeAt(index) : null,
  models: index % 4 === 2 ? [] : models(12).map(({ id, displayName }) => ({ id, displayName })),
  createdAt: timeAt(index),
  updatedAt: timeAt(index),
  ...vary,
})

const TRAFFIC: Readonly<Record<ModelHealthStatus, { total: number; failed: number }>> = {
  healthy: { total: 40, failed: 0 },
  unstable: { total: 40, failed: 6 },
  failing: { total: 24, failed: 20 },
  idle: { total: 0, failed: 0 },
}

/** Healthy, unstable, failing and unused models. */
export function modelHealthItem(vary: Partial<ModelHealthItem> = {}, index = 0): ModelHealthItem {
  const status: ModelHealthStatus = pick(['healthy', 'unstable', 'failing', 'idle'], index)
  const { total, failed } = TRAFFIC[status]
  return {
    modelId: `model-${index}`,
    displayName: textAt(index),
    upstreamModel: `model-${index}`,
    shelfStatus: pick(['available', 'degraded', 'maintenance', 'offline'], index),
    channels: pick([['主渠道甲'], ['主渠道甲', '备用渠道乙（已停用）'], []], index),
    ...{ total, settled: total, succeeded: total - failed, failed },
    maintenanceCount: 0,
    cancelled: 0,
    successRate: total > 0 ? (total - failed) / total : null,
    avgDurationMs: total > 0 ? 1500 : null,
    lastRequestAt: total > 0 ? timeAt(0) : null,
    lastError: failed > 0 ? { code: 'UPSTREAM_TIMEOUT', at: timeAt(0) } : null,
    recent: Array.from({ length: total }, (_, request) => ({
      ok: request >= failed,
      at: timeAt(0),
      durationMs: 1500,
    })),
    status,
    ...vary,
  }
}
