import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'

export function createSupplyDomain(_context: DemoContext) {
  return {} satisfies ApiPart
}
