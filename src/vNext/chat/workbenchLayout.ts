import { deviceStorage } from '../core/storage/safe'

export type WorkbenchLayout = 'classic' | 'workbench'

export const WORKBENCH_LAYOUT_KEY = 'qc.wb.layout'

/** How the conversation list is arranged on this device. */
export function readWorkbenchLayout(): WorkbenchLayout {
  return deviceStorage.get(WORKBENCH_LAYOUT_KEY) === 'classic' ? 'classic' : 'workbench'
}
