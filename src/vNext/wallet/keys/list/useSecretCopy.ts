import type { ApiKey } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { toApiError } from '../../../core/errors'
import { useRunGuard } from '../../../shell/kit/data/useRunGuard'
import { useToast } from '../../../shell/kit/ui'
import { isSecretNotRecoverable } from '../keyTexts'
import type { CopyDesk } from '../useCopyDesk'

/** Copies a key without showing it. Where that fails, `onShow` opens it, to be selected by hand or rotated. */
export function useSecretCopy(desk: CopyDesk, onShow: (key: ApiKey) => void) {
  const { apiKeys } = useApi()
  const toast = useToast()
  const startRun = useRunGuard()
  return async (key: ApiKey) => {
    const isWanted = startRun()
    try {
      const { secret } = await apiKeys.reveal(key.id)
      if (isWanted() && !(await desk.copy(secret, `secret-${key.id}`))) onShow(key)
    } catch (error) {
      if (!isWanted()) return
      if (isSecretNotRecoverable(error)) onShow(key)
      else toast(toApiError(error).message)
    }
  }
}
