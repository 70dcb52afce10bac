export {
  diffStateBoard,
  formatMeterDelta,
  jsonEqual,
  type StateBoardChange,
} from './protocol/diffStateBoard'
export type { Meter } from './protocol/meter'
export {
  firstStateBoardMeters,
  type ListEntry,
  type ParsedStateBoard,
  parseStateBoard,
  type RelationEntry,
  STATE_BOARD_PRESENT_KEY,
  STATE_BOARD_SCENE_KEY,
} from './protocol/parseStateBoard'
export { storyOf } from './protocol/stripStateBoard'
