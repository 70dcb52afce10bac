export {
  diffStateBoard,
  formatMeterDelta,
  jsonEqual,
  type StateBoardChange,
  type StateBoardDiff,
} from './protocol/diffStateBoard'
export { type Meter, meterCurrentValue, parseMeter } from './protocol/meter'
export {
  firstStateBoardMeters,
  type ListEntry,
  type MeterEntry,
  type ParsedStateBoard,
  parseStateBoard,
  type RelationEntry,
  STATE_BOARD_PRESENT_KEY,
  STATE_BOARD_SCENE_KEY,
  type TextEntry,
} from './protocol/parseStateBoard'
export { stripStateBoard } from './protocol/stripStateBoard'
