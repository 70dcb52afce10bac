/*
 * Remembers on this device whether the list shows as table or cards; anything but a stored card
 * reads as table.
 */
import { deviceStorage } from '../../../core/storage/safe'

export type HealthView = 'table' | 'card'

export const HEALTH_VIEW_KEY = 'qc.vnext.admin.modelhealth.view'

export const readHealthView = (): HealthView =>
  deviceStorage.get(HEALTH_VIEW_KEY) === 'card' ? 'card' : 'table'

export const storeHealthView = (view: HealthView): void => void deviceStorage.set(HEALTH_VIEW_KEY, view)
