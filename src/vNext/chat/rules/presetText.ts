import type { Preset } from '../../core/api/types'
import { translate } from '../../core/i18n/translate'

/** Words of a scene or command: the house's are translated, the user's own stand as they were written. */
export const presetText = ({ official }: Preset, text: string): string => (official ? translate(text) : text)
