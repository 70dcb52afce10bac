// How cards and their world books are written, wherever somebody writes them.
export { voiceLabel } from './hall/voices'
export { CHARACTER_FIELDS, type CharacterForm, characterForm, characterInput } from './own/characterForm'
export { isLoreComplete, LORE_FIELDS, type LoreForm, loreForm, loreInput } from './own/loreForm'
export { LORE_MODE_TEXTS } from './own/loreModes'
export { readScriptFile } from './own/scriptFile'
