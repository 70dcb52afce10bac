/*
 * Sets or clears the initial model of the app from a single press. The same press does both: on
 * the current default it sends null, on another model its id. useAction runs the request and its
 * outcome comes back as a toast, followed after success by a fresh list.
 */
import { useMemo } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { translate } from '../../../core/i18n/translate'
import { isInDoubt } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'
import { createLatestAttempt } from '../../shared/latestAttempt'

/** To set no model is one and the same action, whichever was the default. */
const NO_MODEL = ''
/**
 * Also used by the row buttons, which compare it with `busyTarget` to find the row that is being
 * changed.
 */
export const defaultTarget = ({ id, isDefault }: AdminModel) => (isDefault ? NO_MODEL : id)

/** Chooses the model that new users of the app start with, or none. */
export function useAppDefault(reloadList: () => void) {
  const api = useApi()
  const toast = useToast()
  const attempt = useMemo(() => createLatestAttempt('default-model'), [])
  const action = useAction({
    send: (model: AdminModel) =>
      attempt(defaultTarget(model), key => api.admin.setDefaultModel(model.isDefault ? null : model.id, key)),
    targetOf: defaultTarget,
    onDone: (_, { isDefault, displayName: name }) => {
      toast(
        isDefault
          ? translate('已取消 App 初始模型，回落「第一个可用」')
          : translate('已把「{name}」设为 App 初始模型', { name }),
      )
      // The `isDefault` flags come from the list, so the rows show the old default until it is
      // read again.
      reloadList()
    },
    onFail: (error, { isDefault }) => {
      // No toast claims a failure while the outcome is unknown; false leaves the error to
      // useAction.
      if (isInDoubt(error)) return false
      const reason = error.message
      toast(translate(isDefault ? '取消失败：{reason}' : '设置失败：{reason}', { reason }))
      return true
    },
    isRepeatable: true,
  })
  return { press: action.run, busyTarget: action.busyTarget }
}
