/*
 * Draws a row of buttons with the chosen one marked, either as tabs or as radio buttons. The kind
 * changes only the ARIA roles and the attribute that marks the active button; clicks, keys and tab
 * stops take the same path in both. The caller holds the value, and useOptionKeys supplies the
 * ref, the key handler and the tab index.
 */
import type { ReactNode } from 'react'
import { classes } from './classes'
import './segments.css'
import { useOptionKeys } from './useOptionKeys'

export interface SegmentOption<T extends string> {
  readonly value: T
  /**
   * With icons only it is not drawn, but still names the button and is its tooltip.
   */
  readonly label: string
  /** Alone, it is named by the label. */
  readonly icon?: ReactNode
  /** Behind the word: a count, a red dot. */
  readonly mark?: ReactNode
  readonly disabled?: boolean
}

interface SegmentedControlProps<T extends string> {
  readonly label: string
  readonly options: readonly SegmentOption<T>[]
  /**
   * A value that matches no option leaves every button unmarked.
   */
  readonly value: T
  readonly onChange: (value: T) => void
  /** Tabs show another part of the page; radio buttons choose a value. */
  readonly kind?: 'radio' | 'tabs'
  readonly block?: boolean
  /** Shows the icons alone. */
  readonly iconsOnly?: boolean
  readonly className?: string
}

export function SegmentedControl<T extends string>({
  label,
  options,
  value,
  onChange,
  kind = 'radio',
  block,
  iconsOnly,
  className,
}: SegmentedControlProps<T>) {
  const { group: track, onKeyDown, tabIndexOf } = useOptionKeys(options, value, onChange)
  const isTabs = kind === 'tabs'
  // The key handler sits on the group, where key presses on the buttons bubble up to it.
  const group = { role: isTabs ? 'tablist' : 'radiogroup', 'aria-label': label, onKeyDown }
  return (
    <div
      ref={track}
      className={classes('qc-seg', block && 'is-block', iconsOnly && 'is-icons', className)}
      {...group}
    >
      {options.map(option => {
        const isActive = option.value === value
        // A tab states its choice with aria-selected, a radio button with aria-checked; the
        // attribute has to fit the role set below.
        const checked = isTabs ? { 'aria-selected': isActive } : { 'aria-checked': isActive }
        return (
          <button
            key={option.value}
            type="button"
            role={isTabs ? 'tab' : 'radio'}
            {...checked}
            className={isActive ? 'is-active' : undefined}
            disabled={option.disabled}
            tabIndex={tabIndexOf(option)}
            aria-label={iconsOnly ? option.label : undefined}
            title={iconsOnly ? option.label : undefined}
            onClick={() => onChange(option.value)}
          >
            {option.icon}
            {!iconsOnly && option.label}
            {option.mark}
          </button>
        )
      })}
    </div>
  )
}
