import { type ComponentProps, type SyntheticEvent, useLayoutEffect, useRef } from 'react'
import { classes } from './classes'
import { useField } from './fields'

interface DateInputProps
  extends Omit<ComponentProps<'input'>, 'onChange' | 'value' | 'type' | 'size' | 'ref'> {
  /** "2027-03-14", with `time` "2027-03-14T09:30"; empty for none. */
  readonly value: string
  /** A date that is typed half-way reads as empty: `isIncomplete` tells it from none. */
  readonly onChange: (value: string, isIncomplete: boolean) => void
  readonly time?: boolean
  readonly small?: boolean
}

/** A day, or a moment, in the device's own time. */
export function DateInput({ value, onChange, time, small, className, max, ...rest }: DateInputProps) {
  const input = useRef<HTMLInputElement>(null)
  // React's "value" also writes the attribute, and then Firefox empties the whole date when one part of it is
  // deleted.
  useLayoutEffect(() => {
    if (input.current && input.current.value !== value) input.current.value = value
  })
  const report = ({ currentTarget }: SyntheticEvent<HTMLInputElement>) =>
    onChange(currentTarget.value, currentTarget.validity.badInput)
  return (
    <input
      {...useField()}
      // Without an end, a year takes six digits: who types on without a pause types the month into it.
      max={max ?? (time ? '9999-12-31T23:59' : '9999-12-31')}
      {...rest}
      type={time ? 'datetime-local' : 'date'}
      className={classes('qc-input', small && 'is-sm', className)}
      ref={input}
      onChange={report}
      // No change is told while the value stays empty, though the user has begun to type.
      onKeyUp={report}
      onBlur={report}
    />
  )
}
