// How cards and their world books are written, wherever somebody writes them.
export { voiceLabel } from './hall/voices'
export { type CharacterForm, characterForm, characterInput } from './own/characterForm'
export { isLoreComplete, type LoreForm, loreForm, loreInput } from './own/loreForm'
export { LORE_MODE_TEXTS } from './own/loreModes'
export { readScriptFile } from './own/scriptFile'
