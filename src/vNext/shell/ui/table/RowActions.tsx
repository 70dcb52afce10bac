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
    const { label, href, danger, disabled, busy = false, title } = action
    const look = danger ? 'is-danger' : undefined
    if (href !== undefined) {
      return (
        <a
          key={label}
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
        key={label}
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
