import { type KeyboardEvent, type ReactNode, useRef } from 'react'
import { classes } from './classes'
import './segments.css'

export interface SegmentOption<T extends string> {
  readonly value: T
  readonly label: string
  /** Alone, it is named by the label. */
  readonly icon?: ReactNode
  readonly disabled?: boolean
}

interface SegmentedControlProps<T extends string> {
  readonly label: string
  readonly options: readonly SegmentOption<T>[]
  readonly value: T
  readonly onChange: (value: T) => void
  /** Tabs show another part of the page; radio buttons choose a value. */
  readonly kind?: 'radio' | 'tabs'
  readonly block?: boolean
  /** Shows the icons alone. */
  readonly iconsOnly?: boolean
  readonly className?: string
}

const STEPS: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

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
  const track = useRef<HTMLDivElement>(null)
  const usable = options.filter(option => !option.disabled)
  const tabStop = usable.find(option => option.value === value) ?? usable[0]

  const onKeyDown = (event: KeyboardEvent) => {
    const step = STEPS[event.key]
    if (step === undefined || !tabStop) return
    event.preventDefault()
    const next = usable.at((usable.indexOf(tabStop) + step) % usable.length)
    if (!next) return
    track.current?.querySelectorAll('button')[options.indexOf(next)]?.focus()
    onChange(next.value)
  }

  const isTabs = kind === 'tabs'
  const group = { role: isTabs ? 'tablist' : 'radiogroup', 'aria-label': label, onKeyDown }
  return (
    <div
      ref={track}
      className={classes('qc-seg', block && 'is-block', iconsOnly && 'is-icons', className)}
      {...group}
    >
      {options.map(option => {
        const isActive = option.value === value
        const checked = isTabs ? { 'aria-selected': isActive } : { 'aria-checked': isActive }
        return (
          <button
            key={option.value}
            type="button"
            role={isTabs ? 'tab' : 'radio'}
            {...checked}
            className={isActive ? 'is-active' : undefined}
            disabled={option.disabled}
            tabIndex={option === tabStop ? 0 : -1}
            aria-label={iconsOnly ? option.label : undefined}
            title={iconsOnly ? option.label : undefined}
            onClick={() => onChange(option.value)}
          >
            {option.icon}
            {!iconsOnly && option.label}
          </button>
        )
      })}
    </div>
  )
}
