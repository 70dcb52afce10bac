import { deviceStorage } from '../../../core/storage/safe'

export type KeyListView = 'table' | 'card'

/** In pixels of content; below it the list has no room for a table. */
export const KEY_TABLE_MIN_WIDTH = 640

const VIEW_KEY = 'qc.vnext.keys.view'

export const parseKeyListView = (stored: string | null): KeyListView => (stored === 'card' ? 'card' : 'table')
export const loadKeyListView = (): KeyListView => parseKeyListView(deviceStorage.get(VIEW_KEY))
export const saveKeyListView = (view: KeyListView): void => void deviceStorage.set(VIEW_KEY, view)

/** Null while the width has not been measured. */
export const hasRoomForTable = (width: number | null): boolean =>
  width !== null && width >= KEY_TABLE_MIN_WIDTH

export const effectiveKeyListView = (chosen: KeyListView, width: number | null): KeyListView =>
  hasRoomForTable(width) ? chosen : 'card'
