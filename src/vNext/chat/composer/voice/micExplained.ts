import { deviceStorage } from '../../../core/storage/safe'

const MIC_EXPLAINED_KEY = 'qc.voice.micExplained'

/** Without readable storage the explanation would come back at every press: it counts as read then. */
export function isMicExplained(): boolean {
  const storage = deviceStorage.storageOrNull()
  if (!storage) return true
  try {
    return storage.getItem(MIC_EXPLAINED_KEY) === '1'
  } catch {
    return true
  }
}

export const markMicExplained = (): void => void deviceStorage.set(MIC_EXPLAINED_KEY, '1')
