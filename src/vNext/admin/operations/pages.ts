import type { RoutePath } from '../../shell/routing/routeInfo'
import type { PartSource } from '../../shell/ui/LazyPart'

/** Users and their money: home, users, usage, ledger, codes, invitations, check-in, presets. */
export const OPERATIONS_PAGES = {} as const satisfies Partial<Record<RoutePath, PartSource<object>>>
