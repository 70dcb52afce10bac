export { type RoleplayPalette, roleplayCardPalette } from './tavern/palettes'
