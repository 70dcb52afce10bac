import { ChevronDown } from 'lucide-react'
import type { ComponentProps } from 'react'
import { classes } from './classes'
import { useField } from './fields'
import './select.css'
import { useOptionsInTurn } from './useOptionsInTurn'

export interface SelectOption<T extends string> {
  readonly value: T
  readonly label: string
  readonly disabled?: boolean
}

interface SelectProps<T extends string>
  extends Omit<ComponentProps<'select'>, 'onChange' | 'onFocus' | 'onPointerDown' | 'value' | 'size'> {
  readonly value: T
  readonly onChange: (value: T) => void
  readonly options: readonly SelectOption<T>[]
  /** Shown inside the control, for toolbars; in a form the Field around it names it. */
  readonly caption?: string
  readonly small?: boolean
}

/** One of many; for a few options that fit on the page take a SegmentedControl, choices or Picks. */
export function Select<T extends string>({
  value,
  onChange,
  options,
  caption,
  small,
  className,
  ...rest
}: SelectProps<T>) {
  const field = useField()
  const { offered, completeList } = useOptionsInTurn(options)
  // A value that is no longer offered, or not yet, must not show as the first option.
  const isOffered = offered.some(option => option.value === value)
  const select = (
    <select
      {...field}
      {...(caption && { 'aria-label': caption })}
      {...rest}
      value={value}
      className={caption ? undefined : classes('qc-input', small && 'is-sm')}
      onPointerDown={completeList}
      onFocus={completeList}
      onChange={event => {
        const picked = options.find(option => option.value === event.target.value)
        if (picked) onChange(picked.value)
      }}
    >
      {!isOffered && (
        <option value={value} hidden>
          {options.find(option => option.value === value)?.label ?? value}
        </option>
      )}
      {offered.map(option => (
        <option key={option.value} value={option.value} disabled={option.disabled}>
          {option.label}
        </option>
      ))}
    </select>
  )
  return (
    <span className={classes(caption ? 'qc-toolselect' : 'qc-select', className)}>
      {caption && <span aria-hidden="true">{caption}</span>}
      {select}
      <ChevronDown size={16} className="qc-icon" />
    </span>
  )
}
