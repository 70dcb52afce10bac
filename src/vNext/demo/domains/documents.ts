import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'

export function createDocumentsDomain(_context: DemoContext) {
  return {} satisfies ApiPart
}
