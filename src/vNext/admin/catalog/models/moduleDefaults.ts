import type { AdminModel, ModelModule } from '../../../core/api/types'
import { translate } from '../../../core/i18n/translate'
import { isModelUp } from '../../../shell/kit/models'
import type { SelectOption } from '../../../shell/kit/ui'

interface ModuleDefaultKind {
  readonly kind: ModelModule
  /** A text key. */
  readonly label: string
  /** Besides being on the shelf. `allowed` are the models of the role-play, all when it names none. */
  readonly fits: (model: AdminModel, allowed: readonly string[]) => boolean
}

/** The modules of the product that each start with a model of their own. */
export const MODULE_DEFAULT_KINDS: readonly ModuleDefaultKind[] = [
  { kind: 'chat', label: 'asu.defaultKind.chat', fits: ({ capabilities }) => capabilities.includes('text') },
  {
    kind: 'image',
    label: 'asu.defaultKind.image',
    fits: ({ capabilities, imagePricePerImageMicrounits: price }) =>
      capabilities.includes('image') && (price ?? 0) > 0,
  },
  {
    kind: 'video',
    label: 'asu.defaultKind.video',
    fits: ({ capabilities, videoPricePerSecondMicrounits: price }) =>
      capabilities.includes('video') && (price ?? 0) > 0,
  },
  {
    kind: 'roleplay',
    label: 'asu.defaultKind.roleplay',
    fits: ({ id, capabilities }, allowed) =>
      capabilities.includes('text') && (allowed.length === 0 || allowed.includes(id)),
  },
]

/** No model, the models that may be chosen, and the present one even if it no longer may. */
export function moduleDefaultOptions(
  { kind, fits }: ModuleDefaultKind,
  models: readonly AdminModel[],
  allowed: readonly string[],
  currentId: string | null,
): SelectOption<string>[] {
  const choices = models.filter(model => isModelUp(model) && fits(model, allowed))
  const current = models.find(({ id }) => id === currentId)
  const isOffered = currentId === null || choices.some(({ id }) => id === currentId)
  const lapse =
    kind === 'roleplay' && current && isModelUp(current) ? '{name}（不在酒馆名单内）' : '{name}（已下架）'
  return [
    { value: '', label: translate('不指定（回落第一个可用）') },
    ...(isOffered
      ? []
      : [{ value: currentId, label: translate(lapse, { name: current?.displayName ?? currentId }) }]),
    ...choices.map(({ id, displayName }) => ({ value: id, label: displayName })),
  ]
}
