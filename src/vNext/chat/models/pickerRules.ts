import type { Model, ModelGroupView } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import { HOUSE_VENDOR, isModelUp, modelVendorGroup } from '../../shell/kit/models/modelKinds'

type PricedGroup = Pick<ModelGroupView, 'id' | 'multiplierMicros'>

/** Of a price group that costs what is published. */
export const PLAIN_MULTIPLIER = 1_000_000

/** What pressing a price group does: a dearer one asks first. */
export function groupSwitchDecision(
  target: PricedGroup,
  active: PricedGroup | null | undefined,
  activeGroupId: string | null | undefined,
  switchingGroupId: string | null | undefined,
): 'busy' | 'same' | 'confirm' | 'apply' {
  if (switchingGroupId) return 'busy'
  if (target.id === activeGroupId) return 'same'
  return target.multiplierMicros > (active?.multiplierMicros ?? PLAIN_MULTIPLIER) ? 'confirm' : 'apply'
}

const MAX_RECENT_MODELS = 5
const RECENT_MODELS_SHOWN = 3

export const pushRecentId = (ids: readonly string[], id: string, max = MAX_RECENT_MODELS): string[] =>
  [id, ...ids.filter(other => other !== id)].slice(0, max)

/** The recently picked models that can be picked again, newest first. */
export function recentModels(models: readonly Model[], recentIds: readonly string[]): Model[] {
  const offered = new Map(models.map(model => [model.id, model]))
  return recentIds
    .map(id => offered.get(id))
    .filter(model => model !== undefined)
    .filter(isModelUp)
    .slice(0, RECENT_MODELS_SHOWN)
}

/** By all that a row shows: a description that the platform wrote stands there in the user's language. */
export function searchModels(models: readonly Model[], query: string): readonly Model[] {
  const wanted = query.trim().toLowerCase()
  if (!wanted) return models
  return models.filter(({ displayName, id, description }) =>
    [displayName, id, description, description && translate(description)].some(text =>
      text?.toLowerCase().includes(wanted),
    ),
  )
}

export interface VendorSection {
  readonly name: string
  readonly models: readonly Model[]
}

/** The platform's own models first, then the makers with the most. */
export function vendorSections(models: readonly Model[]): VendorSection[] {
  const names = [...new Set(models.map(modelVendorGroup))]
  const sections = names.map(name => ({
    name,
    models: models.filter(model => modelVendorGroup(model) === name),
  }))
  const isOther = ({ name }: VendorSection) => Number(name !== HOUSE_VENDOR)
  return sections.toSorted(
    (a, b) =>
      isOther(a) - isOther(b) ||
      b.models.length - a.models.length ||
      a.name.localeCompare(b.name, 'zh-Hans-CN'),
  )
}
