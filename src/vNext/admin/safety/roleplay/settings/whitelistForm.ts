import type { AdminModel, RoleplaySettings, RoleplaySettingsPatch } from '../../../../core/api/types'
import { translate } from '../../../../core/i18n/translate'
import { mergeLists, type SharedFields } from '../../../../shell/kit/data/mergeChanges'
import type { Checked } from '../../../shared/useCheckedEditor'

export interface WhitelistForm {
  /** In the order in which they were ticked; also models that are no longer offered. Empty allows every model. */
  readonly allowed: readonly string[]
  /** Empty for none. */
  readonly standard: string
  /** What users read about a model: a field for each, so that two people can write about two of them. */
  readonly [blurbOf: BlurbName]: string
}

type BlurbName = `blurb of ${string}`

export const blurbName = (modelId: string): BlurbName => `blurb of ${modelId}`

type NamedModel = Pick<AdminModel, 'id' | 'displayName'>

export function whitelistForm(
  {
    allowedModels,
    defaultModel,
    modelBlurbs,
  }: Pick<RoleplaySettings, 'allowedModels' | 'defaultModel' | 'modelBlurbs'>,
  models: readonly NamedModel[],
): WhitelistForm {
  const ids = new Set([...models.map(({ id }) => id), ...Object.keys(modelBlurbs)])
  return {
    ...Object.fromEntries([...ids].map(id => [blurbName(id), modelBlurbs[id] ?? ''])),
    allowed: allowedModels,
    standard: defaultModel ?? '',
  }
}

export function whitelistFields(models: readonly NamedModel[]): SharedFields<WhitelistForm> {
  const nameOf = (modelId: string) => models.find(({ id }) => id === modelId)?.displayName ?? modelId
  const blurb = (label: string) => ({ label, meaning: (text = '') => text.trim() })
  return {
    ...Object.fromEntries(models.map(({ id, displayName }) => [blurbName(id), blurb(displayName)])),
    allowed: {
      label: '对话模型白名单',
      meaning: allowed => allowed.toSorted(),
      merge: mergeAllowed,
      show: allowed => allowed.map(nameOf).join(translate('、')) || translate('不限'),
    },
    standard: {
      label: '默认对话模型（建会话未选型时用它）',
      show: standard => (standard ? nameOf(standard) : translate('不指定（沿用系统缺省）')),
    },
  }
}

/**
 * No list at all allows every model. So nothing can be merged where one side has it, and two removals must not
 * leave it behind.
 */
function mergeAllowed(
  ...lists: [before: readonly string[], mine: readonly string[], theirs: readonly string[]]
) {
  if (lists.some(list => list.length === 0)) return undefined
  const both = mergeLists<string>()(...lists)
  return both.length > 0 ? both : undefined
}

export function checkWhitelist(form: WhitelistForm): Checked<RoleplaySettingsPatch, WhitelistForm> {
  const { allowed, standard } = form
  if (allowed.length > 0 && standard !== '' && !allowed.includes(standard)) {
    return { fault: '默认模型必须在白名单内' }
  }
  return {
    input: {
      allowedModels: [...allowed],
      defaultModel: standard || null,
      modelBlurbs: Object.fromEntries(allowed.map(id => [id, form[blurbName(id)]?.trim() ?? ''])),
    },
  }
}
