import type { AdminModel, ModelInput, ModelStatus } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { isModelUp } from '../../../shell/kit/models'
import { maintenanceSource } from '../rules/shelfStatus'

/** On the shelf or off it. */
export type SwitchTarget = Extract<ModelStatus, 'available' | 'offline'>

export const switchTarget = (model: AdminModel): SwitchTarget => (isModelUp(model) ? 'offline' : 'available')

/** The texts of a switch; all are keys. */
export const SWITCH_TEXTS = {
  available: {
    action: '上线',
    name: '上线 {name}',
    title: '上线 {name}？',
    done: '{name} 已上线',
    failed: '上线失败：{reason}',
  },
  offline: {
    action: '下线',
    name: '下线 {name}',
    title: '下线 {name}？',
    done: '{name} 已下线',
    failed: '下线失败：{reason}',
  },
} as const satisfies Record<SwitchTarget, object>

/** What to consider before a model is switched; null where the press is enough. */
export function switchWarning(model: AdminModel): string | null {
  if (isModelUp(model)) {
    return translate(
      model.isDefault
        ? '这是 App 初始模型，下线后新用户进来将没有可用的默认模型。用户在模型列表里也不会再看到它，进行中的请求不受影响。'
        : '下线后用户在模型列表里不会再看到它，进行中的请求不受影响。随时可以重新上线。',
    )
  }
  const source = maintenanceSource(model)
  if (source?.kind !== 'sentinel') return null
  return translate(
    '哨兵 {ago} 把这条模型自动转成维护中（{note}）。现在手点上线，哨兵下一轮拨测仍连红会再次转维护；确认上游已恢复再上线才站得住。',
    {
      ago: translate(source.ago.key, source.ago.vars),
      note: translate(source.titleIsNote ? source.title : '审计未留原因'),
    },
  )
}

/** A save must name the prices; all that it leaves out stays as it is stored. */
export const switchInput = (
  current: AdminModel,
  status: SwitchTarget,
  allowBelowCost: boolean,
): ModelInput => ({
  displayName: current.displayName,
  inputPricePerMillionMicrounits: current.inputPricePerMillionMicrounits,
  outputPricePerMillionMicrounits: current.outputPricePerMillionMicrounits,
  contextWindow: current.contextWindow,
  status,
  ...(allowBelowCost && { allowBelowCost }),
})
