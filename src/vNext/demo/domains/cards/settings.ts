import type { RoleplaySettings, RoleplaySettingsPatch } from '../../../core/api/types'
import { refusal } from '../../engine/errors'
import { cutText } from '../../shared/cutText'
import { patched } from '../../shared/patches'
import { belowFloorMessage, priceFloorMicros } from '../../shared/prices'
import type { DemoState } from '../../state/types'
import { VOICES } from './voice'

const MAX_BLURB_LENGTH = 80

/** What a thousand characters of the chosen voice cost, or null while nobody registered it. */
function roleplayTtsCost({ models, roleplay }: DemoState): number | null {
  const { ttsModel } = roleplay.settings
  const isVoice = ({ id, upstreamModel }: DemoState['models'][number]) =>
    ttsModel !== null && (id === ttsModel || upstreamModel === ttsModel)
  const costs = models.filter(isVoice).map(model => model.ttsCostPerKcharMicrounits ?? 0)
  return Math.max(0, ...costs) || null
}

export function roleplaySettingsView(state: DemoState): RoleplaySettings {
  const cost = roleplayTtsCost(state)
  return {
    ...state.roleplay.settings,
    ttsCostPerKcharMicrounits: cost,
    ttsPriceFloorMicrounits: cost && priceFloorMicros(state, cost),
    voices: [...VOICES],
    ttsConfigured: false,
  }
}

function checkVoicePrice(state: DemoState, price: number, isConfirmed: boolean): void {
  if (!Number.isSafeInteger(price) || price < 0) {
    throw refusal(400, 'INVALID_ROLEPLAY_TTS_PRICE', 'ttsPricePerKcharMicrounits 必须是非负整数微元')
  }
  const cost = roleplayTtsCost(state)
  if (cost !== null && price < priceFloorMicros(state, cost) && !isConfirmed) {
    const breach = { name: '语音售价', unit: '千字', price, cost }
    throw refusal(400, 'PRICE_BELOW_FLOOR', belowFloorMessage(state, breach))
  }
}

const trimmedList = (texts: readonly string[]) => [
  ...new Set(texts.map(text => text.trim()).filter(text => text !== '')),
]

const trimmedBlurbs = (blurbs: Readonly<Record<string, string>>) =>
  Object.fromEntries(
    Object.entries(blurbs)
      .map(([modelId, blurb]) => [modelId.trim(), cutText(blurb.trim(), 0, MAX_BLURB_LENGTH)] as const)
      .filter(([modelId, blurb]) => modelId !== '' && blurb !== ''),
  )

export function updateRoleplaySettings(
  state: DemoState,
  { allowBelowCost, ...patch }: RoleplaySettingsPatch,
): void {
  const { ttsPricePerKcharMicrounits: price, allowedModels, defaultModel, modelBlurbs } = patch
  if (price !== undefined) checkVoicePrice(state, price, allowBelowCost === true)
  state.roleplay.settings = patched(state.roleplay.settings, {
    ...patch,
    allowedModels: allowedModels && trimmedList(allowedModels),
    defaultModel: defaultModel === undefined ? undefined : defaultModel?.trim() || null,
    modelBlurbs: modelBlurbs && trimmedBlurbs(modelBlurbs),
  })
}
