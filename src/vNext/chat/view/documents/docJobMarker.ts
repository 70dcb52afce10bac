import type { DocJobMode } from '../../../core/api/types'
import { acceptsLocalData } from '../../../core/storage/caches'
import { docJobKey } from '../../../core/storage/keys'
import { deviceStorage } from '../../../core/storage/safe'
import type { DocSource } from '../../state/docDraft'

export type SavedSource = Pick<DocSource, 'name' | 'exportKind'>

/** A running job on this device, so that a reload finds its way back to it. */
export interface DocJobMarker {
  readonly userId: string
  readonly msgId: string
  readonly jobId: string
  readonly mode: DocJobMode
  readonly source: SavedSource
}

export function writeDocJobMarker(marker: DocJobMarker): void {
  // A job that is still running as its user signs out would bring the file's name back to the device.
  if (acceptsLocalData(marker.userId)) deviceStorage.setJson(docJobKey(marker.userId), marker)
}

export const removeDocJobMarker = (userId: string): void => void deviceStorage.remove(docJobKey(userId))

export function readDocJobMarker(userId: string): DocJobMarker | null {
  const stored = deviceStorage.getJson(docJobKey(userId))
  if (typeof stored !== 'object' || stored === null) return null
  const { userId: owner, msgId, jobId, mode, source } = stored as Partial<DocJobMarker>
  const isWhole = owner === userId && jobId && msgId && mode && source?.name
  if (!isWhole) {
    removeDocJobMarker(userId)
    return null
  }
  return {
    userId,
    msgId,
    jobId,
    mode,
    source: { name: source.name, exportKind: source.exportKind ?? 'docx' },
  }
}
