import type { ComponentProps, MouseEvent, ReactNode } from 'react'
import './buttons.css'
import { classes } from './classes'
import { isRepeatedPress } from './repeatedPress'
import { Spinner } from './Spinner'

export type ButtonVariant = 'plain' | 'primary' | 'ghost' | 'danger' | 'text' | 'text-danger'

const VARIANT_CLASSES = {
  plain: '',
  primary: 'qc-btn-primary',
  ghost: 'qc-btn-ghost',
  danger: 'qc-btn-danger',
  text: 'is-text',
  'text-danger': 'is-text is-danger',
} as const satisfies Record<ButtonVariant, string>

interface ButtonLook {
  readonly variant?: ButtonVariant | undefined
  readonly small?: boolean | undefined
  /** As wide as its container. */
  readonly block?: boolean | undefined
}

/** The classes of a button, for links that look like one. */
export function buttonClass({ variant = 'plain', small, block }: ButtonLook = {}): string {
  return classes('qc-btn', VARIANT_CLASSES[variant], small && 'qc-btn-sm', block && 'is-block')
}

export interface ButtonProps extends ComponentProps<'button'>, ButtonLook {}

export function Button({ variant, small, block, className, ...rest }: ButtonProps) {
  return (
    <button type="button" {...rest} className={classes(buttonClass({ variant, small, block }), className)} />
  )
}

export interface BusyButtonProps extends ButtonProps {
  readonly busy: boolean
  /** Shown beside the spinner; without it the spinner covers the label and the width stays. */
  readonly busyText?: ReactNode
}

export function BusyButton({
  busy,
  busyText,
  className,
  disabled,
  children,
  onClick,
  ...rest
}: BusyButtonProps) {
  // What was ordered may be done before a double click has ended, whose rest would order it again.
  const press = (event: MouseEvent<HTMLButtonElement>) => {
    if (isRepeatedPress(event)) event.preventDefault()
    else onClick?.(event)
  }
  const size = rest.small ? 14 : 16
  return (
    <Button
      {...rest}
      onClick={press}
      disabled={busy || disabled}
      aria-busy={busy || undefined}
      className={classes(className, busy && 'is-busy')}
    >
      {!busy && children}
      {busy && busyText !== undefined && (
        <>
          <Spinner size={size} />
          {busyText}
        </>
      )}
      {busy && busyText === undefined && (
        <>
          <span className="qc-btn-covered">{children}</span>
          <Spinner size={size} />
        </>
      )}
    </Button>
  )
}

export interface IconButtonProps extends ComponentProps<'button'> {
  /** Its name for assistive technology and its tooltip. */
  readonly label: string
  readonly small?: boolean
}

export function IconButton({ label, small, className, ...rest }: IconButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      {...rest}
      className={classes('qc-iconbtn', small && 'is-small', className)}
    />
  )
}
