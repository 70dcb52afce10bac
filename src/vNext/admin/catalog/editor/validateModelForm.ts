import type { AdminModel, ModelInput } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import type { NEW_ALIAS } from '../gateway/aliasRules'
import { capabilitiesForSave, isOnAnyShelf } from '../rules/capabilities'
import { buildPricePatch, type PriceInput } from '../rules/pricePatch'
import { type SideShelf, sideShelfOf } from '../rules/sideShelves'
import { videoOptionsToCapabilities } from '../rules/videoOptions'
import type { ModelEditorForm } from './modelForm'
import { checkPrices } from './priceSection'

const MAX_MODEL_ID = 64

export interface FormFault {
  readonly fault: string
  /** The field to mark. */
  readonly field?: 'id' | 'displayName' | typeof NEW_ALIAS
}

export interface CheckedModel {
  /** As typed: for a stored model another id than its own is a new name. */
  readonly id: string
  /** Null where the save writes none. */
  readonly prices: PriceInput | null
  readonly body: ModelInput
}

/** The shelf that the save takes the model off: its own price is then neither asked for nor written. */
export function droppedShelf(form: ModelEditorForm, model: AdminModel | null): SideShelf | null {
  const shelf = sideShelfOf(form.priceMode)
  return shelf && !form.providesSide && model?.capabilities.includes(shelf.cap) ? shelf : null
}

/** Prices below cost pass once somebody has said so, and where a save writes none. */
export const sendsAllowBelowCost = (confirmedBelowCost: boolean, droppingSideCapability: boolean): boolean =>
  confirmedBelowCost || droppingSideCapability

/**
 * What a save sends, or the first thing that speaks against it. `meantPrices` may lie below cost: somebody has
 * said so of them, and of no others.
 */
export function validateModelForm(
  form: ModelEditorForm,
  model: AdminModel | null,
  existingIds: readonly string[],
  meantPrices: PriceInput | null,
): CheckedModel | FormFault {
  const id = form.id.trim()
  const displayName = form.displayName.trim()
  const nameFault = checkNames(id, displayName, model, existingIds)
  if (nameFault) return nameFault

  const dropped = droppedShelf(form, model)
  const prices = dropped ? null : checkPrices(form, model)
  if (typeof prices === 'string') return { fault: prices }

  const { priceMode, vision, keepsChat, videoBits, status } = form
  const listed = capabilitiesForSave(model, priceMode, { vision, keepsChat, dropSide: dropped !== null })
  const capabilities =
    priceMode === 'video' && !dropped ? videoOptionsToCapabilities(listed, videoBits) : listed
  if (!isOnAnyShelf(capabilities)) {
    return {
      fault: translate(
        '取消{cap}能力后这条模型哪个货架都不在了：请勾上「同时作为对话模型（保留聊天货架位置）」把它放回聊天货架，或直接删除这条模型',
        { cap: translate(dropped?.capName ?? '') },
      ),
    }
  }

  const isMeant = meantPrices !== null && JSON.stringify(prices) === JSON.stringify(meantPrices)
  const vendor = form.vendor.trim()
  const description = form.description.trim()
  const upstreamModel = form.upstreamModel.trim()
  const body: ModelInput = {
    displayName,
    // Emptied, they are cleared on a stored model; a new one gets what the backend makes of its name.
    ...((model || vendor) && { vendor }),
    ...((model || description) && { description }),
    capabilities,
    ...(prices && buildPricePatch(prices)),
    ...(sendsAllowBelowCost(isMeant, dropped !== null) && { allowBelowCost: true }),
    ...(model && { priceVersion: model.priceVersion }),
    status,
    ...(upstreamModel && { upstreamModel }),
  }
  return { id, prices, body }
}

function checkNames(
  id: string,
  displayName: string,
  model: AdminModel | null,
  existingIds: readonly string[],
): FormFault | null {
  if (!id || !displayName) {
    return { fault: translate('模型 ID 与展示名称为必填'), field: id ? 'displayName' : 'id' }
  }
  if (id.length > MAX_MODEL_ID || /\s/.test(id)) {
    return { fault: translate('模型 ID 需为 1–64 个字符且不含空白字符'), field: 'id' }
  }
  if (id === model?.id || !existingIds.includes(id)) return null
  if (!model) return { fault: translate(ID_ON_SHELF), field: 'id' }
  // Without the old id in the list the new one may be this very model, renamed before.
  return existingIds.includes(model.id) ? { fault: translate(ID_TAKEN), field: 'id' } : null
}

export const ID_ON_SHELF = '该模型 ID 已在货架上；要改它请从列表「编辑」进入，要另开马甲请换一个 ID'
export const ID_TAKEN = '该模型 ID 已被其他模型占用，请换一个'
