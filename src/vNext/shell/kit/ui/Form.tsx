import { type ComponentProps, type FocusEvent, useLayoutEffect, useRef } from 'react'
import { classes } from './classes'
import './form.css'

interface FormProps extends Omit<ComponentProps<'form'>, 'onSubmit' | 'action'> {
  readonly onSubmit: () => void
}

/**
 * Fields with room between them; Enter sends. A button outside, such as one at the foot of a dialog, sends it
 * too when it has `type="submit"` and names the form's `id` in `form`.
 */
export function Form({ onSubmit, className, ...rest }: FormProps) {
  return (
    <form
      noValidate
      {...useFocusAgain()}
      {...rest}
      className={classes('qc-form', className)}
      onSubmit={event => {
        event.preventDefault()
        // A dialog opened from a form stands inside it in React's tree.
        event.stopPropagation()
        onSubmit()
      }}
    />
  )
}

/** What is locked while the form is sent loses the focus. It has it again once it is free, unless the user has gone on. */
function useFocusAgain() {
  const latest = useRef<HTMLElement | null>(null)
  const wasLocked = useRef(false)
  useLayoutEffect(() => {
    const isLocked = latest.current?.matches(':disabled') === true
    // Only then: nothing has the focus either while it moves on, or from one part of a date to the next.
    const isLost = wasLocked.current && !isLocked && document.activeElement === document.body
    wasLocked.current = isLocked
    if (isLost) latest.current?.focus({ preventScroll: true })
  })
  return {
    onFocus: ({ target }: FocusEvent<HTMLElement>) => {
      latest.current = target
    },
    onBlur: ({ target }: FocusEvent<HTMLElement>) => {
      if (!target.matches(':disabled')) latest.current = null
    },
  }
}
