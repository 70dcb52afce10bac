import type { Model, ModelGroupList, ModelGroupView } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'
import { formatMoney } from '../../shell/kit/format'
import { HOUSE_VENDOR, modelVendorGroup } from '../../shell/kit/models'

/** What a key can call: price groups where the account has them, else one list. */
export type ModelShelf =
  | { readonly groups: ModelGroupList; readonly flat?: undefined }
  | { readonly groups?: undefined; readonly flat: readonly Model[] }

/** The models of a group, or for null those that a key gets which follows its account. */
export function modelsForGroup(shelf: ModelShelf | undefined, groupId: string | null): readonly Model[] {
  if (!shelf) return []
  if (!shelf.groups) return shelf.flat
  const { items, restricted } = shelf.groups
  if (groupId !== null) return items.find(({ id }) => id === groupId)?.models ?? []
  return restricted ? distinctModels(items) : (items.find(({ isDefault }) => isDefault)?.models ?? [])
}

/** The first of each id, as the groups offer the same models at different prices. */
function distinctModels(groups: readonly ModelGroupView[]): readonly Model[] {
  const models = new Map<string, Model>()
  for (const model of groups.flatMap(({ models }) => models)) {
    if (!models.has(model.id)) models.set(model.id, model)
  }
  return [...models.values()]
}

export const shelfModels = (shelf: ModelShelf | undefined): readonly Model[] =>
  shelf?.groups ? distinctModels(shelf.groups.items) : (shelf?.flat ?? [])

export const countShelfModels = (shelf: ModelShelf | undefined): number =>
  shelf?.groups ? distinctModels(shelf.groups.items).length : (shelf?.flat.length ?? 0)

export interface VendorModels {
  readonly name: string
  readonly models: readonly Model[]
}

const chinese = new Intl.Collator('zh-CN')

/** The house's own first, then the makers of most. */
export function groupModelsByVendor(models: readonly Model[]): readonly VendorModels[] {
  const vendors = new Map<string, Model[]>()
  for (const model of models) {
    const name = modelVendorGroup(model)
    vendors.set(name, [...(vendors.get(name) ?? []), model])
  }
  const isHouse = ({ name }: VendorModels) => Number(name === HOUSE_VENDOR)
  return [...vendors]
    .map(([name, models]) => ({ name, models }))
    .sort(
      (a, b) =>
        isHouse(b) - isHouse(a) || b.models.length - a.models.length || chinese.compare(a.name, b.name),
    )
}

export function shelfModelPriceText(model: Model): string {
  const { imagePricePerImageMicrounits: perImage, videoPricePerSecondMicrounits: perSecond } = model
  if (perImage != null) return translate('{price}/张', { price: formatMoney(perImage) })
  if (perSecond != null) return translate('{price}/秒', { price: formatMoney(perSecond) })
  return translate('输入 {in} · 输出 {out} / 百万 tokens', {
    in: formatMoney(model.inputPricePerMillionMicrounits),
    out: formatMoney(model.outputPricePerMillionMicrounits),
  })
}
