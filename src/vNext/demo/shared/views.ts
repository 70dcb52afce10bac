import type { Announcement, ApiKey, ApiKeyGroup } from '../../core/api/types'
import { compareText } from '../engine/paging'
import type { DemoState, StoredPreset } from '../state/types'

/** A preset as its users see it. */
export function toUserPreset({ status, defaultModelId, ownerUserId, ...preset }: StoredPreset) {
  return preset
}

/** Official presets first, then by kind, place and age. */
export const comparePresets = (a: StoredPreset, b: StoredPreset) =>
  Number(a.ownerUserId !== null) - Number(b.ownerUserId !== null) ||
  compareText(a.kind, b.kind) ||
  a.sortOrder - b.sortOrder ||
  compareText(b.createdAt, a.createdAt)

export const announcementView = ({
  id,
  title,
  content,
  imageUrl,
  createdAt,
}: Announcement): Announcement => ({
  id,
  title,
  content,
  imageUrl,
  createdAt,
})

/** The price group of a key as its owner sees it; a group that is gone shows its id. */
export function keyGroupView(state: DemoState, groupId: string | null | undefined): ApiKeyGroup | null {
  if (groupId === undefined || groupId === null) return null
  const group = state.modelGroups.find(({ id }) => id === groupId)
  return group && group.archivedAt === null
    ? { id: groupId, name: group.name, multiplierMicros: group.multiplierMicros, available: true }
    : { id: groupId, name: groupId, multiplierMicros: null, available: false }
}

/** Every key that is answered passes through here, so that it shows its group as it is now. */
export const withKeyGroup = <Key extends ApiKey>(state: DemoState, apiKey: Key): Key => ({
  ...apiKey,
  modelGroup: keyGroupView(state, apiKey.modelGroupId),
})

/** What users may know of the invitation campaign. */
export function referralActivity({ referralConfig }: DemoState) {
  const {
    enabled,
    inviteeBonusMicrounits,
    inviterRebatePercent,
    inviterRebateMinMicrounits,
    inviterRebateMaxMicrounits,
  } = referralConfig
  return {
    enabled,
    inviteeBonusMicrounits,
    inviterRebatePercent,
    inviterRebateMinMicrounits,
    inviterRebateMaxMicrounits,
  }
}

export function webSearchConfigView({ webSearchActive, webSearchProviders }: DemoState) {
  const { bocha, tavily, zhipu } = webSearchProviders
  return {
    provider: webSearchActive,
    ...webSearchProviders[webSearchActive],
    providers: { bocha: { ...bocha }, tavily: { ...tavily }, zhipu: { ...zhipu } },
  }
}
