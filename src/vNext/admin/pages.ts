import { lazyPart } from '../shell/ui/LazyPart'
import { CATALOGUE_PAGES } from './catalogue/pages'
import { OPERATIONS_PAGES } from './operations/pages'
import { SAFETY_PAGES } from './safety/pages'

/** The pages of this wing, each a chunk of its own. */
export const ADMIN_PAGES = { ...OPERATIONS_PAGES, ...CATALOGUE_PAGES, ...SAFETY_PAGES }

/** Stands around all of them. */
export const ADMIN_LAYOUT = lazyPart(() => import('./frame/AdminLayout'), 'AdminLayout')
