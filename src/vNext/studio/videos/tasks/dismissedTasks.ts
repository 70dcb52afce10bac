import { dismissedVideoTasksKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'

const MAX_DISMISSED = 100

/** The failed tasks that the user has put away. */
export function readDismissedVideoTasks(userId: string): readonly string[] {
  const stored = deviceStorage.getJson(dismissedVideoTasksKey(userId))
  return Array.isArray(stored) ? stored.filter(id => typeof id === 'string') : []
}

export function writeDismissedVideoTasks(userId: string, taskIds: readonly string[]): void {
  deviceStorage.setJson(dismissedVideoTasksKey(userId), taskIds.slice(-MAX_DISMISSED))
}
