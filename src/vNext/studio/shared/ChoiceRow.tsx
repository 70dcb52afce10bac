import type { ReactNode } from 'react'
import { classes } from '../../shell/kit/ui'
import { useOptionKeys } from '../../shell/kit/ui/useOptionKeys'
import './studioForm.css'

interface ChoiceOption<T extends string> {
  readonly value: T
  readonly label: ReactNode
  /** Its tooltip. */
  readonly hint?: string
}

interface ChoiceRowProps<T extends string> {
  readonly label: string
  readonly options: readonly ChoiceOption<T>[]
  readonly value: T
  readonly disabled?: boolean
  readonly onChange: (value: T) => void
}

/** One of a few short words. */
export function ChoiceRow<T extends string>({
  label,
  options,
  value,
  disabled = false,
  onChange,
}: ChoiceRowProps<T>) {
  const { group, onKeyDown, tabIndexOf } = useOptionKeys(options, value, onChange)
  return (
    <div
      ref={group}
      className="qc-studio-choices"
      role="radiogroup"
      aria-label={label}
      onKeyDown={disabled ? undefined : onKeyDown}
    >
      {options.map(option => {
        const isActive = option.value === value
        return (
          // biome-ignore lint/a11y/useSemanticElements: a radio input cannot hold an icon and a price
          <button
            key={option.value}
            type="button"
            role="radio"
            aria-checked={isActive}
            className={classes('qc-choice', isActive && 'is-active')}
            title={option.hint}
            disabled={disabled}
            tabIndex={tabIndexOf(option)}
            onClick={() => onChange(option.value)}
          >
            {option.label}
          </button>
        )
      })}
    </div>
  )
}
