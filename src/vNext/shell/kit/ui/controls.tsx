export {
  BusyButton,
  Button,
  type ButtonProps,
  buttonClass,
  IconButton,
  type IconButtonProps,
} from './buttons'
export { Chip, type ChipTone, Choice } from './chips'
export { FilterRow } from './FilterRow'
export { ScrollArea } from './ScrollArea'
export { SegmentedControl, type SegmentOption } from './SegmentedControl'
export { SpotlightDot } from './SpotlightDot'
export { TermHint } from './TermHint'
