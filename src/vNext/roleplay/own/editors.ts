import type { OwnerRoleCard, RoleCardType } from '../../core/api/types'
import type { ApiError } from '../../core/errors'

/** What users write here, as their drafts are called. */
export const CHARACTER_EDITOR = 'own-character'
export const SCRIPT_EDITOR = 'own-script'
/** All entries for cards of one type. */
export const loreEditors = (type: RoleCardType): string => `own-lore.${type}`
export const loreEditor = ({ type, id }: OwnerRoleCard): string => `${loreEditors(type)}.${id}`

/** What the machine refuses is told in the form; every other failure in a toast. */
export const isRefusedText = ({ code }: ApiError): boolean => code === 'PROMPT_BLOCKED'

/** For messages that one must have time to read. */
export const LONG_TOAST_MS = 6000
