import type { Model } from '../../../core/api/types'
import { type DesktopTool, toolEndpoint } from '../keyTexts'

/** The background model that Claude Code calls by itself, for titles and searches. */
const HIDDEN_SMALL_MODELS: readonly string[] = ['claude-haiku-4-5']

/** Which models a tool can work with: by the beginning of their ids. */
const FAMILIES = {
  claude: { prefix: 'claude-', name: 'Claude' },
  codex: { prefix: 'gpt-', name: 'GPT' },
} as const satisfies Record<DesktopTool, { prefix: string; name: string }>

export interface ImportRequest {
  readonly app: DesktopTool
  readonly name: string
  readonly apiHost: string
  readonly apiKey: string
  readonly model?: string | null
  readonly haikuModel?: string | null
  readonly homepage?: string | null
}

export const ccSwitchProviderName = (keyName: string): string =>
  ['栖川', keyName.trim()].filter(Boolean).join(' · ')

/** Holds the secret: it goes to the operating system and nowhere else. */
export function buildCcSwitchImportUrl(request: ImportRequest): string {
  const { app, name, apiHost, apiKey, model, haikuModel, homepage } = request
  const query = new URLSearchParams({
    resource: 'provider',
    app,
    name: ccSwitchProviderName(name),
    endpoint: toolEndpoint(app, apiHost),
    apiKey,
    ...(model && { model }),
    ...(app === 'claude' && haikuModel && { haikuModel }),
    ...(homepage && { homepage }),
  })
  return `ccswitch://v1/import?${query}`
}

export interface ImportChoices {
  readonly family: string
  /** What may be set as the tool's model, those under maintenance included. */
  readonly candidates: readonly Model[]
  readonly smallModel: string | null
  /** Why the key would not work there, or not in all ways. */
  readonly obstacle: 'family' | { readonly smallModel: string } | null
}

const isUsable = ({ status }: Model) => status === 'available' || status === 'degraded'

/** What a tool could do with a key, given the models within the key's reach. */
export function importChoices(
  tool: DesktopTool,
  models: readonly Model[],
  allowedModels: readonly string[] | null,
): ImportChoices {
  const isRestricted = allowedModels !== null && allowedModels.length > 0
  const isAllowed = ({ id }: Model) => !isRestricted || allowedModels.includes(id)
  const { prefix, name: family } = FAMILIES[tool]

  const ofFamily = models.filter(({ id }) => id.startsWith(prefix))
  const candidates = ofFamily.filter(model => isAllowed(model) && model.status !== 'offline')
  const smallModels = HIDDEN_SMALL_MODELS.flatMap(id => models.find(model => model.id === id) ?? []).filter(
    isUsable,
  )
  const smallModel = smallModels.find(isAllowed)?.id ?? null
  const obstacle = () => {
    // Without a restriction there is nothing that the user could change in the key.
    if (!isRestricted) return null
    if (!candidates.some(isUsable) && ofFamily.some(isUsable)) return 'family'
    const [missing] = smallModels
    return tool === 'claude' && smallModel === null && missing ? { smallModel: missing.id } : null
  }
  return { family, candidates, smallModel, obstacle: obstacle() }
}
