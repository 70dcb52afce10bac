import type { AdminModel, ModelStatus, OpsAlert } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { formatPercent } from '../../../shell/kit/format'
import { MODEL_STATUS_LABELS } from '../../../shell/kit/ui'
import type { AdminHome } from './loadAdminHome'

export type HomeAlert =
  /** Raised by the backend, open until somebody has dealt with it. */
  | { readonly kind: 'ops'; readonly alert: OpsAlert }
  /** Whether the backend has raised any could not be found out. */
  | { readonly kind: 'unknown' }
  /** Read off the figures and the models. */
  | {
      readonly kind: 'finding'
      /** "supply" is what the model monitor tells more about. */
      readonly id: string
      readonly tone: 'warn' | 'danger'
      readonly text: string
    }

/** From here on an error rate is worth a word. */
export const NOTABLE_ERROR_RATE = 0.01

/** Maintenance is on purpose. */
export const isFailing = (status: ModelStatus) => status === 'degraded' || status === 'offline'

/** Everything that needs attention, the most urgent first. */
export function homeAlerts(home: AdminHome): HomeAlert[] {
  const { overview, models, opsAlerts, areAlertsUnknown } = home
  const { unhealthyChannels: n, errorRate24h } = overview
  const rate = formatPercent(errorRate24h)
  return [
    ...opsAlerts.map(alert => ({ kind: 'ops', alert }) as const),
    ...(areAlertsUnknown ? [{ kind: 'unknown' } as const] : []),
    ...(n ? [finding('channels', '{n} 个渠道健康检查未通过，相关模型可能降级', { n }, 'danger')] : []),
    ...supplyFindings(home),
    ...models
      .filter(({ status }) => isFailing(status))
      .map(({ id, displayName: name, provider, status }) =>
        finding(`model ${id}`, '{name}（{provider}）当前状态：{status}', {
          name,
          provider: translate(provider),
          status: translate(MODEL_STATUS_LABELS[status]),
        }),
      ),
    ...(errorRate24h >= NOTABLE_ERROR_RATE ? [finding('errors', '近 24 小时错误率 {rate}', { rate })] : []),
  ]
}

/** Suppliers tell more than routes, several of which may lead to the same one. */
function supplyFindings({ overview, models }: AdminHome): HomeAlert[] {
  const { singleSupplierModels, singleRouteModels } = overview
  const names = modelIdsToNames(singleSupplierModels ?? singleRouteModels, models)
  if (names.length === 0) return []
  const text = singleSupplierModels
    ? '{n} 款在售模型供应商不足 2 家（单一供应商或已无供应商；同站多渠道仍可能一起中断）：{names}'
    : '{n} 款在售模型路由不足 2 条（单路由或已无路由）：{names}'
  return [finding('supply', text, { n: names.length, names: names.join(translate('、')) })]
}

const finding = (
  id: string,
  text: string,
  values: Readonly<Record<string, string | number>>,
  tone: 'warn' | 'danger' = 'warn',
): HomeAlert => ({ kind: 'finding', id, tone, text: translate(text, values) })

/** The id stands for a model that the list does not have. */
export function modelIdsToNames(
  ids: readonly string[] | null | undefined,
  models: readonly Pick<AdminModel, 'id' | 'displayName'>[],
): string[] {
  const names = new Map(models.map(({ id, displayName }) => [id, displayName]))
  return (ids ?? []).map(id => names.get(id) ?? id)
}
