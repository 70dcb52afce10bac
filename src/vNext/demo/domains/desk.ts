/*
 * Puts together the operators' `admin` part of the API: four reads that return figures kept in
 * `state.homeFigures`, followed by the user, recharge and record operations built on the same
 * context. Those groups are spread last, so a member of the same name in one of them would replace
 * an earlier one.
 */
import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { rechargeOperations } from './operators/recharges'
import { recordOperations } from './operators/records'
import { userOperations } from './operators/users'

/** The operators' daily work. */
export function createDeskDomain(context: DemoContext) {
  const { state, adminRead } = context
  return {
    admin: {
      overview: () => adminRead(() => state.homeFigures.overview),
      activeUsers: () => adminRead(() => state.homeFigures.activeUsers),
      activeModels: () => adminRead(() => state.homeFigures.activeModels),
      errors: () => adminRead(() => state.homeFigures.errors),
      ...userOperations(context),
      ...rechargeOperations(context),
      ...recordOperations(context),
    },
  } satisfies ApiPart
}
