import { useMemo, useState } from 'react'
import type { AdminModel } from '../../../core/api/types'
import { useApi } from '../../../core/contexts'
import { API_ERROR_CODES, createApiError } from '../../../core/errors'
import { translate } from '../../../core/i18n/translate'
import { isInDoubt, onlyReading } from '../../../shell/kit/data/doubt'
import { useAction } from '../../../shell/kit/data/useAction'
import { useToast } from '../../../shell/kit/ui'
import { createLatestAttempt } from '../../shared/latestAttempt'
import { usePriceGuard } from '../../shared/priceGuard'
import { amountsOf, createPriceConsent } from '../rules/priceConsent'
import { SWITCH_TEXTS, type SwitchTarget, switchInput, switchTarget, switchWarning } from './statusSwitch'

interface StatusSwitch {
  readonly model: AdminModel
  readonly status: SwitchTarget
}

/** Puts models on the shelf and takes them off it, one at a time. */
export function useStatusSwitch(reloadList: () => void) {
  const api = useApi()
  const toast = useToast()
  const attempt = useMemo(() => createLatestAttempt('model-status'), [])
  const guard = usePriceGuard()
  const [consent] = useState(createPriceConsent)
  const [considered, setConsidered] = useState<AdminModel | null>(null)
  const [refused, setRefused] = useState<StatusSwitch | null>(null)

  const action = useAction({
    send: async ({ model: { id }, status }: StatusSwitch) => {
      // A save names prices. Those of a list that has been open for hours may be a colleague's old ones.
      const current = (await onlyReading(api.admin.models())).find(model => model.id === id)
      if (!current) {
        reloadList()
        const message = translate('资源不存在或已被删除')
        throw createApiError({ code: API_ERROR_CODES.NOT_FOUND, message })
      }
      // By somebody else, or by an attempt whose answer was lost.
      if (current.status === status) return
      await consent.send([id, amountsOf(current)], isMeant => {
        const input = switchInput(current, status, isMeant)
        // For another model than before it is another switch, which needs another key.
        return attempt(JSON.stringify([current, input]), key => api.admin.saveModel(id, input, key))
      })
    },
    targetOf: ({ model }) => model.id,
    onDone: (_, { model, status }) => {
      guard.dismiss()
      toast(translate(SWITCH_TEXTS[status].done, { name: model.displayName }))
      reloadList()
    },
    onFail: (error, change) => {
      setRefused(change)
      const resend = () => {
        consent.give()
        action.run(change)
      }
      if (guard.asks(error, resend)) return true
      if (isInDoubt(error)) return false
      toast(translate(SWITCH_TEXTS[change.status].failed, { reason: error.message }))
      return true
    },
  })

  const run = (model: AdminModel) => action.run({ model, status: switchTarget(model) })
  return {
    busy: action.busy,
    busyTarget: action.busyTarget,
    /** Asks first where a switch has consequences. */
    press: (model: AdminModel) => {
      if (action.busy) return
      if (switchWarning(model) === null) run(model)
      else setConsidered(model)
    },
    /** The model whose switch waits for an answer. */
    considered,
    answer: (isMeant: boolean) => {
      setConsidered(null)
      if (isMeant && considered) run(considered)
    },
    /** The switch that the price guard has stopped. */
    refused,
    guard,
  }
}

export type StatusSwitching = ReturnType<typeof useStatusSwitch>
