import type { RoleplaySettings, RoleplaySettingsPatch } from '../../../../core/api/types'
import { useApi } from '../../../../core/contexts'
import type { ApiError } from '../../../../core/errors'
import { useI18n } from '../../../../core/i18n/LanguageProvider'
import { useAction } from '../../../../shell/kit/data/useAction'
import { useToast } from '../../../../shell/kit/ui'

interface SaveOptions {
  /** Reads the settings again. */
  readonly onSaved: (answer: RoleplaySettings) => void
  /** A text key. */
  readonly saidOf?: (patch: RoleplaySettingsPatch) => string
  readonly onFail?: (error: ApiError, patch: RoleplaySettingsPatch) => boolean
}

/** Saves one section of the settings; what the others hold is not sent. */
export function useSaveSettings({ onSaved, saidOf = () => '已保存，实时生效', onFail }: SaveOptions) {
  const { t } = useI18n()
  const api = useApi()
  const toast = useToast()
  return useAction({
    send: (patch: RoleplaySettingsPatch) => api.admin.updateRoleplaySettings(patch),
    onDone: (answer, patch) => {
      toast(t(saidOf(patch)))
      onSaved(answer)
    },
    ...(onFail && { onFail }),
  })
}
