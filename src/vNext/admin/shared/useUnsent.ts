import { useEffect } from 'react'
import { useSession } from '../../core/contexts'
import { plainFields } from '../../shell/kit/data/mergeChanges'
import { type Patch, useDraftedForm } from '../../shell/kit/data/useDraftedForm'

export interface Delivery<Form, Answer> {
  /** All that is sent: the idempotency key stays the same until this has arrived, or is another. */
  readonly input: unknown
  readonly send: (key: string) => Promise<Answer>
  /** What the form takes over once it has arrived. */
  readonly arrived: Patch<Form>
  /** Where one form holds things for several: each has a key of its own. */
  readonly target?: string
}

export interface Unsent<Form> {
  readonly form: Form
  readonly change: (patch: Patch<Form>) => void
  readonly deliver: <Answer>(delivery: Delivery<Form, Answer>) => Promise<Answer>
}

/**
 * A form that stays on its page for one thing after another, unlike an editor, which closes with its record. Who
 * leaves the page, or closes the form, gives up what was written; an expired sign-in and a reload do not.
 */
export function useUnsent<Form extends object>(
  name: string,
  blank: Form,
  id: string | null = null,
): Unsent<Form> {
  const { user, store } = useSession()
  const { edited, change, keys, giveUp } = useDraftedForm({
    name,
    id,
    fields: plainFields(blank),
    open: () => blank,
  })

  const userId = user?.id
  useEffect(
    () => () => {
      if (store.getUser()?.id === userId) giveUp()
    },
    [store, userId, giveUp],
  )

  return {
    form: edited.form,
    change,
    deliver: async ({ input, send, arrived, target = '' }) => {
      const answer = await send(keys.keyFor(target, input))
      keys.succeeded(target)
      change(arrived)
      return answer
    },
  }
}
