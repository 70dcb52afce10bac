/*
 * Guards what a preset may contain before it is kept. validatePresetText trims the texts, checks
 * them in the order name, intro, body, and throws a 400 refusal at the first that fails;
 * checkPresetDefaultModel looks the model up in the state and refuses in the same way. Neither
 * changes the state.
 */
import type { PresetKind } from '../../core/api/types'
import { refusal } from '../engine/errors'
import type { DemoState } from '../state/types'
import { DEMO_PRESET_BODY_MAX, DEMO_PRESET_INTRO_MAX, DEMO_PRESET_NAME_MAX } from './constants'

const BODY_LABELS = { scene: '场景指令', command: '指令模板' } as const satisfies Record<PresetKind, string>

interface PresetText {
  name: string
  intro: string | null
  body: string
}

const invalidPreset = (message: string) => refusal(400, 'INVALID_PRESET', message)

/** The texts of a preset as they are kept: trimmed, an empty intro as null. */
export function validatePresetText(
  kind: PresetKind,
  text: { name: string; intro?: string | null | undefined; body: string },
): PresetText {
  const name = text.name.trim()
  if (name === '') throw invalidPreset('名字不能为空')
  if (name.length > DEMO_PRESET_NAME_MAX) throw invalidPreset(`名字最长 ${DEMO_PRESET_NAME_MAX} 字`)

  // A missing, null or blank intro ends up as null, so the length limit applies to real text only.
  const intro = text.intro?.trim() || null
  if (intro !== null && intro.length > DEMO_PRESET_INTRO_MAX) {
    throw invalidPreset(`一句话说明最长 ${DEMO_PRESET_INTRO_MAX} 字`)
  }

  const body = text.body.trim()
  if (body === '') throw invalidPreset(`${BODY_LABELS[kind]}不能为空`)
  if (body.length > DEMO_PRESET_BODY_MAX) {
    throw invalidPreset(`${BODY_LABELS[kind]}最长 ${DEMO_PRESET_BODY_MAX} 字`)
  }
  return { name, intro, body }
}

/** A preset may name no model, or one that chats and is on sale. */
export function checkPresetDefaultModel({ models }: DemoState, modelId: string | null | undefined): void {
  if (!modelId) return
  const model = models.find(({ id }) => id === modelId)
  // An unknown id leaves model undefined, so it gets the same refusal as a model that is not
  // available.
  if (model?.status !== 'available') throw refusal(400, 'MODEL_NOT_FOUND', '默认模型不可用')
  if (!model.capabilities.includes('text')) {
    throw refusal(400, 'MODEL_NOT_CHAT', '默认模型不支持文字聊天')
  }
}
