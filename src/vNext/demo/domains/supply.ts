import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'
import { createBalanceOperations } from './supply/balances'
import { createModelHealthOperations } from './supply/modelHealth'
import { createWebSearchOperations } from './supply/webSearch'

/** What the service itself is supplied with: models that answer, web searches, money at its suppliers. */
export function createSupplyDomain(context: DemoContext) {
  return {
    admin: {
      ...createModelHealthOperations(context),
      ...createWebSearchOperations(context),
      ...createBalanceOperations(context),
    },
  } satisfies ApiPart
}
