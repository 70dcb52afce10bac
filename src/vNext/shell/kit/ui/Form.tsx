import type { ComponentProps } from 'react'
import { classes } from './classes'
import './form.css'
import { useFocusAgain } from './useFocusAgain'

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
