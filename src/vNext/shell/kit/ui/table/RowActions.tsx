import { BusyButton, buttonClass } from '../buttons'
import { classes } from '../classes'
import type { RowAction } from './columns'

interface RowActionsProps {
  readonly actions: readonly RowAction[]
  /** Runs the action of this place as it is now, not as it was when the row was drawn. */
  readonly onSelect: (index: number) => void
  readonly inCard: boolean
}

export function RowActions({ actions, onSelect, inCard }: RowActionsProps) {
  const variant = inCard ? 'plain' : 'ghost'
  return actions.map((action, index) => {
    const { label, id = label, href, danger, disabled, busy = false, title, name, props } = action
    if (action.isNote) {
      return inCard ? null : (
        <span key={id} className="qc-dim" {...props} title={title}>
          {label}
        </span>
      )
    }
    const look = classes(danger && 'is-danger', props?.className) || undefined
    if (href !== undefined) {
      return (
        <a
          key={id}
          {...props}
          aria-label={name}
          className={classes(buttonClass({ variant, small: true }), look)}
          href={href}
          title={title}
        >
          {label}
        </a>
      )
    }
    return (
      <BusyButton
        key={id}
        {...props}
        aria-label={name}
        variant={variant}
        small
        className={look}
        busy={busy}
        disabled={disabled}
        title={title}
        onClick={() => onSelect(index)}
      >
        {label}
      </BusyButton>
    )
  })
}
