import { classes } from './classes'
import { Switch } from './fields'
import './switchRow.css'

interface SwitchRowProps {
  readonly label: string
  /** What it does, or what it costs. */
  readonly note: string
  readonly checked: boolean
  readonly onChange: (checked: boolean) => void
  readonly disabled?: boolean
  /** `qc-row` among the rows of a settings group. */
  readonly className?: string
}

/** A switch with a line that explains it; pressing anywhere on the row moves it. */
export function SwitchRow({ label, note, className, ...control }: SwitchRowProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch is the control
    <label className={classes('qc-switch-row', className)}>
      <span>
        {label}
        <small>{note}</small>
      </span>
      <Switch {...control} label={label} />
    </label>
  )
}
