import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import {
  DEMO_ADMIN_OVERVIEW,
  DEMO_MODEL_FAILURES,
  DEMO_MODEL_STATS,
  DEMO_USER_STATS,
} from '../state/seeds/figures'
import { rechargeOperations } from './operators/recharges'
import { recordOperations } from './operators/records'
import { userOperations } from './operators/users'

/** The operators' daily work. The figures of the last 24 hours are fixed. */
export function createDeskDomain(context: DemoContext) {
  const { adminRead } = context
  return {
    admin: {
      overview: () => adminRead(() => DEMO_ADMIN_OVERVIEW),
      activeUsers: () => adminRead(() => DEMO_USER_STATS),
      activeModels: () => adminRead(() => DEMO_MODEL_STATS),
      errors: () => adminRead(() => DEMO_MODEL_FAILURES),
      ...userOperations(context),
      ...rechargeOperations(context),
      ...recordOperations(context),
    },
  } satisfies ApiPart
}
