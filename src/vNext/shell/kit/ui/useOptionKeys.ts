import { type KeyboardEvent, useRef } from 'react'

interface Option<T extends string> {
  readonly value: T
  readonly disabled?: boolean
}

const STEPS: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/**
 * The keyboard of radio buttons and tabs that are drawn as buttons: one stop for the Tab key, the arrows go
 * round. The buttons must be the only ones in the group, in the order of the options.
 */
export function useOptionKeys<T extends string>(
  options: readonly Option<T>[],
  value: T | null,
  onChange: (value: T) => void,
) {
  const group = useRef<HTMLDivElement>(null)
  const usable = options.filter(option => !option.disabled)
  const tabStop = usable.find(option => option.value === value) ?? usable[0]

  const onKeyDown = (event: KeyboardEvent) => {
    const step = STEPS[event.key]
    if (step === undefined || !tabStop) return
    event.preventDefault()
    const buttons = [...(group.current?.querySelectorAll('button') ?? [])]
    // A choice that takes its time shows after the focus has gone on.
    const focused = options[buttons.findIndex(button => button.matches(':focus'))] ?? tabStop
    const next = usable.at((usable.indexOf(focused) + step) % usable.length)
    if (!next) return
    buttons[options.indexOf(next)]?.focus()
    onChange(next.value)
  }
  return { group, onKeyDown, tabIndexOf: (option: Option<T>) => (option === tabStop ? 0 : -1) }
}
