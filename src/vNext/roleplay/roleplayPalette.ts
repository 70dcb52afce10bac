export { roleplayCardPalette } from './tavern/palettes'
