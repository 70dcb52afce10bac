// The kit. Icons come from lucide-react by name, with the class `qc-icon` and a size.
export { Avatar } from './Avatar'
export { Banner } from './Banner'
export { ConflictDialog } from './ConflictDialog'
export { CopyButton } from './CopyButton'
export { Card, RowButton, RowLabel, RowLink, Rows } from './cards'
export { classes } from './classes'
export { isComposing } from './composing'
export * from './controls'
export { DateInput } from './DateInput'
export { Fold } from './Fold'
export { Form } from './Form'
export {
  Checkbox,
  Field,
  FieldError,
  PasswordInput,
  type PasswordInputProps,
  Switch,
  TextArea,
  TextInput,
  type TextInputProps,
  useField,
} from './fields'
export { GroupedSelect } from './GroupedSelect'
export { Amount, Hero } from './Hero'
export * from './icons'
export { Kpi } from './Kpi'
export { ListFoot } from './ListFoot'
export { Loaded } from './Loaded'
export { Menu, type MenuItem } from './Menu'
export { AppGlyph, AppLogo, JoinDot, SplashScreen } from './marks'
export { ConfirmDialog, type ConfirmDialogProps } from './modal/ConfirmDialog'
export { Dialog, type DialogProps } from './modal/Dialog'
export { Sheet, type SheetProps } from './modal/Sheet'
export { SideDrawer, type SideDrawerProps } from './modal/SideDrawer'
export { useDelayedUnmount } from './modal/useDelayedUnmount'
export { noop, useModalFocusTrap } from './modal/useModalFocusTrap'
export { prefersReducedMotion } from './motion'
export { Picks, Tiles } from './Picks'
export { BlockLoadError, LeaveGuard, ListSkeleton, SignInWall } from './pageBlocks'
export { River } from './River'
export { isRepeatedPress } from './repeatedPress'
export { PageHeader, Screen } from './Screen'
export { SearchInput } from './SearchInput'
export { Select, type SelectOption } from './Select'
export { SignOut } from './SignOut'
export { Slider } from './Slider'
export { SwitchRow } from './SwitchRow'
export * from './status'
export { TabLine, type TabOption } from './TabLine'
export { ACTIONS_COLUMN, type CellPlace, type Column, type RowAction, type RowGroup } from './table/columns'
export { DataTable } from './table/DataTable'
export { PagedTable } from './table/PagedTable'
export { RecordCard } from './table/RecordCard'
export type { TableLayout } from './table/tableProps'
export { type ShowToast, ToastProvider, useToast } from './toast'
export { useFocusAgain } from './useFocusAgain'
export { NARROW_MAX_WIDTH, useNarrow } from './useNarrow'
export { usePopover } from './usePopover'
