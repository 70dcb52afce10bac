import type { Model } from '../core/api/types'
import { isModelUp } from '../shell/kit/models'

/** One line about each model as a storyteller, by model id; administrators may write their own. */
const ROLEPLAY_MODEL_BLURBS: ReadonlyMap<string, string> = new Map([
  ['deepseek-v4-flash', '中文地道，状态板写得细，最省钱的默认档'],
  ['gemini-3.7-flash', '反应最快、最便宜；文笔一般，适合快节奏文游'],
  ['gemini-3.1-pro-preview', '长剧情主持稳，逻辑强，剧本类首选'],
  ['claude-sonnet-4-6', '文笔最好，最像真人对话，价格偏高'],
  ['glm-5.2', '中文对白自然，人设不容易崩'],
  ['kimi-k2.6', '长篇慢炖，剧情连贯，文风讲究'],
  ['kimi-k3', '顶配：记性最稳，笔力最足，最贵'],
])

export function roleplayModelBlurb(
  { id, description }: Pick<Model, 'id' | 'description'>,
  overrides: Readonly<Record<string, string>> = {},
): string {
  const override = Object.hasOwn(overrides, id) ? overrides[id]?.trim() : ''
  return override || ROLEPLAY_MODEL_BLURBS.get(id) || description || ''
}

export type TavernModelDecision =
  | { readonly action: 'keep' }
  /** The user's model was taken off the list: only the user replaces it. */
  | { readonly action: 'blocked' }
  | { readonly action: 'pick'; readonly id: string }

interface TavernModelChoice {
  readonly activeModelId: string | null | undefined
  /** What the conversation may use. */
  readonly pickerModels: readonly Pick<Model, 'id' | 'status'>[]
  /** Every model of the catalogue. */
  readonly knownModelIds: readonly string[]
  readonly preferredModel: string | null
  readonly defaultModel: string | null
}

export function chooseTavernModel({
  activeModelId,
  pickerModels,
  knownModelIds,
  preferredModel,
  defaultModel,
}: TavernModelChoice): TavernModelDecision {
  const [first] = pickerModels
  if (!first || pickerModels.some(model => model.id === activeModelId)) return { action: 'keep' }
  if (activeModelId && knownModelIds.includes(activeModelId)) return { action: 'blocked' }
  const up = pickerModels.filter(isModelUp)
  const pick =
    up.find(model => model.id === preferredModel) ??
    up.find(model => model.id === defaultModel) ??
    up[0] ??
    first
  return { action: 'pick', id: pick.id }
}
