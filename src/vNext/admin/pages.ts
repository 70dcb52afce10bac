import { loadConsoleTexts } from '../core/i18n/translate'
import { lazyPart } from '../shell/kit/ui/LazyPart'
import { CATALOGUE_PAGES } from './catalog/pages'
import { OPERATIONS_PAGES } from './operations/pages'
import { SAFETY_PAGES } from './safety/pages'

/** The pages of this wing, each a chunk of its own. */
export const ADMIN_PAGES = { ...OPERATIONS_PAGES, ...CATALOGUE_PAGES, ...SAFETY_PAGES }

/** Stands around all of them, and brings their texts. */
export const ADMIN_LAYOUT = lazyPart(async () => {
  const [layout] = await Promise.all([import('./frame/AdminLayout'), loadConsoleTexts()])
  return layout
}, 'AdminLayout')
