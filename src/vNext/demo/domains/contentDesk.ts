import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'

export function createContentDeskDomain(_context: DemoContext) {
  return {} satisfies ApiPart
}
