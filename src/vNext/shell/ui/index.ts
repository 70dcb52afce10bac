// The kit. Icons come from lucide-react by name, with the class `qc-icon` and a size.
export { Avatar } from './Avatar'
export { Banner } from './Banner'
export { Card, RowButton, RowLabel, RowLink, Rows } from './cards'
export { classes } from './classes'
export { isComposing } from './composing'
export * from './controls'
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
export { Amount, Hero } from './Hero'
export * from './icons'
export { Kpi } from './Kpi'
export { Menu, type MenuItem } from './Menu'
export { AppGlyph, AppLogo, SplashScreen } from './marks'
export { ConfirmDialog, type ConfirmDialogProps } from './modal/ConfirmDialog'
export { Dialog, type DialogProps } from './modal/Dialog'
export { DiscardDialog } from './modal/DiscardDialog'
export { Sheet, type SheetProps } from './modal/Sheet'
export { SideDrawer, type SideDrawerProps } from './modal/SideDrawer'
export { useDelayedUnmount } from './modal/useDelayedUnmount'
export { noop, useModalFocusTrap } from './modal/useModalFocusTrap'
export { prefersReducedMotion } from './motion'
export { BlockLoadError, ListSkeleton, SignInWall } from './pageBlocks'
export { River } from './River'
export { PageHeader, Screen } from './Screen'
export * from './status'
export { type ShowToast, ToastProvider, useToast } from './toast'
export { NARROW_MAX_WIDTH, useNarrow } from './useNarrow'
export { usePopover } from './usePopover'
