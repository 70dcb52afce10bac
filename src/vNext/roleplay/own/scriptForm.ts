import type { OwnerRoleCard, ScriptInput } from '../../core/api/types'
import type { SharedFields } from '../../shell/kit/data/mergeChanges'

export interface ScriptForm {
  readonly name: string
  readonly intro: string
  readonly scriptText: string
}

export const SCRIPT_FIELDS: SharedFields<ScriptForm> = {
  name: { label: '剧本名' },
  intro: { label: '一句话简介' },
  scriptText: { label: '剧本正文' },
}

export const scriptForm = (card: OwnerRoleCard | null): ScriptForm => ({
  name: card?.name ?? '',
  intro: card?.intro ?? '',
  scriptText: card?.scriptText ?? '',
})

/** The script itself stays as it was typed. */
export const scriptInput = ({ name, intro, scriptText }: ScriptForm): ScriptInput => ({
  name: name.trim(),
  intro: intro.trim() || null,
  scriptText,
})

export const isScriptComplete = ({ name, scriptText }: ScriptForm): boolean =>
  name.trim() !== '' && scriptText.trim() !== ''
