import type { AdminModel, ModelCapability, ModelInput } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { isModelUp } from '../../../shell/kit/models'
import { capabilitiesForSave, isOnAnyShelf, SHELF_CAPABILITIES } from '../rules/capabilities'
import { buildPricePatch } from '../rules/pricePatch'
import { type SideShelf, sideShelfOf } from '../rules/sideShelves'
import { videoOptionsToCapabilities } from '../rules/videoOptions'
import type { FormFault, ModelEditorForm } from './modelForm'
import { checkPrices } from './priceSection'

const MAX_MODEL_ID = 64

export interface CheckedModel {
  /** As typed: for a stored model another id than its own is a new name. */
  readonly id: string
  /** All that the form says of the model. */
  readonly body: ModelInput
}

interface ModelCheck {
  /** As it is now; null for a new one. */
  readonly model: AdminModel | null
  /** As the editor was opened with it. */
  readonly opened?: AdminModel | null
  readonly existingIds: readonly string[]
}

/** The shelf that the save takes the model off: its own price is then neither asked for nor written. */
export const droppedShelf = ({ priceMode, providesSide }: ModelEditorForm): SideShelf | null =>
  providesSide ? null : sideShelfOf(priceMode)

/**
 * Prices below cost pass once somebody has said so; and with a save that writes none, unless it puts the model on
 * sale.
 */
export const sendsAllowBelowCost = (
  confirmedBelowCost: boolean,
  droppingSideCapability: boolean,
  isPutOnSale: boolean,
): boolean => confirmedBelowCost || (droppingSideCapability && !isPutOnSale)

/** Also on one more shelf: there it sells at a price that a save which leaves another shelf does not name. */
export const putsOnSale = (
  model: AdminModel | null,
  { status, capabilities = [] }: Pick<ModelInput, 'status' | 'capabilities'>,
): boolean => {
  const shelves = model && isModelUp(model) ? model.capabilities : []
  return (
    isModelUp({ status }) &&
    SHELF_CAPABILITIES.some(shelf => capabilities.includes(shelf) && !shelves.includes(shelf))
  )
}

/** What a save sends, or the first thing that speaks against it. */
export function validateModelForm(
  form: ModelEditorForm,
  { model, opened = model, existingIds }: ModelCheck,
): CheckedModel | FormFault {
  const id = form.id.trim()
  const displayName = form.displayName.trim()
  const nameFault = checkNames(id, displayName, model, existingIds)
  if (nameFault) return nameFault

  const prices = droppedShelf(form) ? null : checkPrices(form, model)
  if (prices && 'fault' in prices) return prices

  const capabilities = capabilitiesAfter(form, model, opened)
  if (!isOnAnyShelf(capabilities)) {
    return {
      fault: translate(
        '取消{cap}能力后这条模型哪个货架都不在了：请勾上「同时作为对话模型（保留聊天货架位置）」把它放回聊天货架，或直接删除这条模型',
        { cap: translate(sideShelfOf(form.priceMode)?.capName ?? '') },
      ),
    }
  }

  const vendor = form.vendor.trim()
  const description = form.description.trim()
  const upstreamModel = form.upstreamModel.trim()
  const body: ModelInput = {
    displayName,
    // Emptied, they are cleared on a stored model; a new one gets what the backend makes of its name.
    ...((opened || vendor) && { vendor }),
    ...((opened || description) && { description }),
    capabilities,
    ...(prices && buildPricePatch(prices)),
    status: form.status,
    ...(upstreamModel && { upstreamModel }),
  }
  return { id, body }
}

function capabilitiesAfter(
  form: ModelEditorForm,
  model: AdminModel | null,
  opened: AdminModel | null,
): ModelCapability[] {
  const { priceMode, vision, keepsChat, providesSide } = form
  const shelf = priceMode === 'token' ? 'text' : priceMode
  const isOn = (known: AdminModel | null) => known?.capabilities.includes(shelf) ?? false
  // A colleague has taken it off the very shelf that is priced here: there it stays off, with a new price.
  const isTakenOff = isOn(opened) && !isOn(model)
  const capabilities = capabilitiesForSave(model, priceMode, {
    vision,
    keepsChat,
    dropSide: !providesSide,
  }).filter(capability => !isTakenOff || capability !== shelf)
  return priceMode === 'video' && capabilities.includes('video')
    ? videoOptionsToCapabilities(capabilities, form)
    : capabilities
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
  if (!model) {
    return {
      fault: translate('该模型 ID 已在货架上；要改它请从列表「编辑」进入，要另开马甲请换一个 ID'),
      field: 'id',
    }
  }
  // Without the old id in the list the new one may be this very model, renamed before.
  return existingIds.includes(model.id)
    ? { fault: translate('该模型 ID 已被其他模型占用，请换一个'), field: 'id' }
    : null
}
