import type { ApiError } from '../../core/errors'

/** What users write here, as their drafts are called. */
export const CHARACTER_EDITOR = 'own-character'
export const SCRIPT_EDITOR = 'own-script'
export const loreEditor = (cardId: string): string => `own-lore.${cardId}`

/** What the machine refuses is told in the form; every other failure in a toast. */
export const isRefusedText = ({ code }: ApiError): boolean => code === 'PROMPT_BLOCKED'

/** For messages that one must have time to read. */
export const LONG_TOAST_MS = 6000
