/*
 * Draws a group of buttons that acts as a set of radio buttons. Picks and Tiles differ in their
 * class names and in what they put inside an option; both hand their props to RadioButtons, which
 * sets the roles, the checked state and the disabling. The caller holds the value: a click only
 * reports through onChange, and the mark moves once the new value comes back as a prop.
 */
import { Check } from 'lucide-react'
import type { CSSProperties, ReactNode } from 'react'
import { classes } from './classes'
import './picks.css'
import './tiles.css'
import { useOptionKeys } from './useOptionKeys'

interface PickOption<T extends string> {
  /**
   * Serves as the React key and is compared with the chosen value, so it must be unique within the
   * group.
   */
  readonly value: T
  readonly label: ReactNode
  readonly disabled?: boolean
}

interface PicksProps<T extends string, Option extends PickOption<T>> {
  readonly label: string
  readonly options: readonly Option[]
  /** Null while nothing is chosen. */
  readonly value: T | null
  /**
   * A click on the option already chosen calls this too, so it must bear the same value twice.
   */
  readonly onChange: (value: T) => void
  /**
   * Disables the whole group; an option's own flag disables just that one.
   */
  readonly disabled?: boolean
}

/** One of several, each with a line that explains it. */
export function Picks<T extends string>(props: PicksProps<T, PickOption<T> & { readonly hint?: ReactNode }>) {
  return (
    <RadioButtons {...props} className="qc-picks" optionClass="qc-pick">
      {({ label, hint }) => (
        <>
          <span>{label}</span>
          {hint && <small>{hint}</small>}
          <Check size={18} className="qc-icon" />
        </>
      )}
    </RadioButtons>
  )
}

/** One of several, each with a picture or an amount. */
export function Tiles<T extends string>({
  columns = 2,
  ...props
}: PicksProps<T, PickOption<T>> & { readonly columns?: number }) {
  // The column count reaches the style sheet as --tiles, 2 when none is given. The cast is needed
  // because CSSProperties does not know custom properties.
  return (
    <RadioButtons
      {...props}
      className="qc-tiles"
      optionClass="qc-tile"
      style={{ '--tiles': columns } as CSSProperties}
    >
      {({ label }) => (
        <>
          {label}
          <span className="qc-tile-tick">
            <Check size={13} className="qc-icon" />
          </span>
        </>
      )}
    </RadioButtons>
  )
}

/**
 * Option stays generic so that the render function gets the caller's full option type; that is how
 * Picks can read hint, which PickOption lacks.
 */
interface RadioButtonsProps<T extends string, Option extends PickOption<T>> extends PicksProps<T, Option> {
  readonly className: string
  readonly optionClass: string
  readonly style?: CSSProperties
  readonly children: (option: Option) => ReactNode
}

function RadioButtons<T extends string, Option extends PickOption<T>>({
  label,
  options,
  value,
  onChange,
  disabled = false,
  className,
  optionClass,
  style,
  children,
}: RadioButtonsProps<T, Option>) {
  // The hook's ref and key handler belong on the group, its tab index on each button. While the
  // whole group is disabled the key handler is left off.
  const { group, onKeyDown, tabIndexOf } = useOptionKeys(options, value, onChange)
  return (
    <div
      ref={group}
      className={className}
      style={style}
      role="radiogroup"
      aria-label={label}
      onKeyDown={disabled ? undefined : onKeyDown}
    >
      {options.map(option => (
        // biome-ignore lint/a11y/useSemanticElements: a radio input cannot hold a picture or two lines
        <button
          key={option.value}
          type="button"
          role="radio"
          aria-checked={option.value === value}
          className={classes(optionClass, option.value === value && 'is-selected')}
          disabled={disabled || option.disabled}
          tabIndex={tabIndexOf(option)}
          onClick={() => onChange(option.value)}
        >
          {children(option)}
        </button>
      ))}
    </div>
  )
}
