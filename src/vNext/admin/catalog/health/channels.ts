import type { AdminModel, ChannelProbe, ModelHealthItem, ModelHealthReport } from '../../../core/api/types'
import { DISABLED_MARK, isDisabledChannel } from '../rules/channelNames'

/** A channel that serves a model, with what the last automatic check found there. */
export interface ServingChannel {
  readonly name: string
  readonly isDisabled: boolean
  readonly check: ChannelProbe | undefined
}

/** A model as the page shows it. */
export interface WatchedModel {
  readonly item: ModelHealthItem
  readonly channels: readonly ServingChannel[]
  /** What the catalogue says of it; nothing for operators. */
  readonly model: AdminModel | undefined
}

export function watchedModels(
  { items, autoProbe }: ModelHealthReport,
  models: readonly AdminModel[] = [],
): WatchedModel[] {
  const checks = new Map(autoProbe.channels.map(check => [check.channelName, check]))
  const catalogue = new Map(models.map(model => [model.id, model]))
  return items.map(item => ({
    item,
    // Channels that share a name cannot be told apart here.
    channels: [...new Set(item.channels)].map(listed => {
      const isDisabled = isDisabledChannel(listed)
      const name = isDisabled ? listed.slice(0, -DISABLED_MARK.length) : listed
      return { name, isDisabled, check: checks.get(name) }
    }),
    model: catalogue.get(item.modelId),
  }))
}
