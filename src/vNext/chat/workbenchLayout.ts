import { deviceStorage } from '../core/storage/safe'
import { isCoachPending, isOnboardingDone, isTipsMuted } from '../shell/kit/guides/marks'

export type WorkbenchLayout = 'classic' | 'workbench'

export const WORKBENCH_LAYOUT_KEY = 'qc.wb.layout'
export const WORKBENCH_LAYOUT_EVENT = 'qc:wb-layout'
export const WORKBENCH_COLLAPSED_KEY = 'qc.wb.collapsed'
export const workbenchTourKey = (userId: string) => `qc.wb.tour.${userId}`

/** How the conversation list is arranged on this device. */
export function readWorkbenchLayout(): WorkbenchLayout {
  return deviceStorage.get(WORKBENCH_LAYOUT_KEY) === 'classic' ? 'classic' : 'workbench'
}

export function writeWorkbenchLayout(layout: WorkbenchLayout): void {
  deviceStorage.set(WORKBENCH_LAYOUT_KEY, layout)
  window.dispatchEvent(new Event(WORKBENCH_LAYOUT_EVENT))
}

/** Tells of changes in this tab and in others. */
export function subscribeWorkbenchLayout(listener: () => void): () => void {
  window.addEventListener(WORKBENCH_LAYOUT_EVENT, listener)
  window.addEventListener('storage', listener)
  return () => {
    window.removeEventListener(WORKBENCH_LAYOUT_EVENT, listener)
    window.removeEventListener('storage', listener)
  }
}

export const isWorkbenchCollapsed = (): boolean => deviceStorage.get(WORKBENCH_COLLAPSED_KEY) === '1'

export function setWorkbenchCollapsed(isCollapsed: boolean): void {
  if (isCollapsed) deviceStorage.set(WORKBENCH_COLLAPSED_KEY, '1')
  else deviceStorage.remove(WORKBENCH_COLLAPSED_KEY)
}

/** Without readable storage the tour would come back at every visit: it counts as seen then. */
export function isWorkbenchTourSeen(userId: string): boolean {
  const storage = deviceStorage.storageOrNull()
  if (!storage) return true
  try {
    return storage.getItem(workbenchTourKey(userId)) !== null
  } catch {
    return true
  }
}

export const markWorkbenchTourSeen = (userId: string): void =>
  void deviceStorage.set(workbenchTourKey(userId), String(Date.now()))

/** The tour is for those who knew the page before, and comes after everything else that is explained. */
export const shouldShowWorkbenchTour = (userId: string): boolean =>
  isOnboardingDone(userId) &&
  !isCoachPending(userId, 'home') &&
  !isTipsMuted(userId) &&
  !isWorkbenchTourSeen(userId)
