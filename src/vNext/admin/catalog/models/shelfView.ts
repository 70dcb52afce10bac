import { deviceStorage } from '../../../core/storage/safe'
import { GROUP_MODES, type GroupMode } from './shelfGroups'

// How somebody likes to see the shelf stays on the device.

const GROUP_MODE_KEY = 'qc.vnext.admin.models.groupby.v2'
const COLLAPSED_KEY = 'qc.vnext.admin.models.collapsed'

/** The keys of the collapsed groups, by mode; a mode that was never touched has no entry. */
export type CollapsedGroups = Readonly<Partial<Record<GroupMode, readonly string[]>>>

export function readGroupMode(): GroupMode {
  const stored = deviceStorage.get(GROUP_MODE_KEY)
  return GROUP_MODES.find(({ id }) => id === stored)?.id ?? 'billing'
}

export const writeGroupMode = (mode: GroupMode) => deviceStorage.set(GROUP_MODE_KEY, mode)

export function readCollapsedGroups(): CollapsedGroups {
  const stored = deviceStorage.getJson(COLLAPSED_KEY)
  if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) return {}
  return Object.fromEntries(Object.entries(stored).filter(([, keys]) => Array.isArray(keys)))
}

export const writeCollapsedGroups = (groups: CollapsedGroups) => deviceStorage.setJson(COLLAPSED_KEY, groups)
