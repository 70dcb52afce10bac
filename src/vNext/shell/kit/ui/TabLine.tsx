import { type ReactNode, useLayoutEffect } from 'react'
import { classes } from './classes'
import './tabLine.css'
import { useOptionKeys } from './useOptionKeys'

export interface TabOption<T extends string> {
  readonly value: T
  readonly label: string
  /** Behind the word: a count, a new-feature dot. */
  readonly mark?: ReactNode
}

interface TabLineProps<T extends string> {
  readonly label: string
  readonly options: readonly TabOption<T>[]
  readonly value: T
  readonly onChange: (value: T) => void
  readonly className?: string
}

/** The parts of a page as words on a line; a gold stone marks the one in sight. */
export function TabLine<T extends string>({ label, options, value, onChange, className }: TabLineProps<T>) {
  const { group, onKeyDown, tabIndexOf } = useOptionKeys(options, value, onChange)

  // On a line that scrolls, a tab can be chosen by the half of it that was in sight.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another tab is chosen.
  useLayoutEffect(() => {
    const line = group.current
    const chosen = line?.querySelector('.is-active')?.getBoundingClientRect()
    if (!line || !chosen) return
    const { left, right } = line.getBoundingClientRect()
    line.scrollLeft += Math.max(0, chosen.right - right) + Math.min(0, chosen.left - left)
  }, [group, value])

  return (
    <div
      ref={group}
      className={classes('qc-tabline', className)}
      role="tablist"
      aria-label={label}
      onKeyDown={onKeyDown}
    >
      {options.map(option => (
        <button
          key={option.value}
          type="button"
          role="tab"
          aria-selected={option.value === value}
          className={option.value === value ? 'is-active' : undefined}
          tabIndex={tabIndexOf(option)}
          onClick={() => onChange(option.value)}
        >
          {option.label}
          {option.mark}
        </button>
      ))}
    </div>
  )
}
