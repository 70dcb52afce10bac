import type { ApiPart } from '../engine/api'
import type { DemoContext } from '../engine/context'

export function createVideosDomain(_context: DemoContext) {
  return {} satisfies ApiPart
}
