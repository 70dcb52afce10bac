import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'

export function createSuppliersDomain(_context: DemoContext) {
  return {} satisfies ApiPart
}
